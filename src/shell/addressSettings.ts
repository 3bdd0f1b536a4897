/** The settings that hold an address. The app package takes no relative ones: it has no page beside which anything is served. */
export const addressSettings = [
  'MONITOR_BEACON', 'ERROR_SCRIPT', 'DD_SCRIPT', 'SHARE_PICTURE', 'APPROVERS_PICTURE', 'FILE_PICTURE', 'SERVICE_LINK',
  'USER_AGREEMENT', 'PRIVACY_AGREEMENT', 'HELP_DOCS', 'SETUP_GUIDE', 'DAILY_GUIDE', 'SERVICE_WECHAT',
] as const
