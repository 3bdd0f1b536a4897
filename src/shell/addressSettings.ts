/** Settings that hold an address. The app package needs absolute ones, since no server delivers files beside its page. */
export const addressSettings = [
  'MONITOR_BEACON', 'ERROR_SCRIPT', 'DD_SCRIPT', 'SHARE_PICTURE', 'APPROVERS_PICTURE', 'FILE_PICTURE', 'SERVICE_LINK',
  'USER_AGREEMENT', 'PRIVACY_AGREEMENT', 'HELP_DOCS', 'SETUP_GUIDE', 'DAILY_GUIDE', 'SERVICE_WECHAT',
] as const
