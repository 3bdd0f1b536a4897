/** Settings that hold an address. In the app package it must be absolute, since the page is not loaded from a server there. */
export const addressSettings = [
  'MONITOR_BEACON', 'ERROR_SCRIPT', 'DD_SCRIPT', 'SHARE_PICTURE', 'APPROVERS_PICTURE', 'FILE_PICTURE', 'SERVICE_LINK',
  'USER_AGREEMENT', 'PRIVACY_AGREEMENT', 'HELP_DOCS', 'SETUP_GUIDE', 'DAILY_GUIDE', 'SERVICE_WECHAT',
] as const
