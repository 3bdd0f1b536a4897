const env = import.meta.env as unknown as Record<string, string | undefined>
const setting = (name: string) => env[`QUORVEL_${name}`] ?? ''

/** Settings of the build. What needs an empty one is not offered to the user. */
export const settings = {
  /** Outside monitoring: site and the address that takes its reports. */
  monitorSite: setting('MONITOR_SITE'),
  monitorBeacon: setting('MONITOR_BEACON'),
  /** Outside error reporting: its script and the site ids on and off the product's own domain. */
  errorScript: setting('ERROR_SCRIPT'),
  errorSite: setting('ERROR_SITE'),
  errorSiteOther: setting('ERROR_SITE_OTHER'),
  webDomain: setting('WEB_DOMAIN'),
  ddScript: setting('DD_SCRIPT'),
  sharePicture: setting('SHARE_PICTURE'),
  /** Stands for an approver slot that holds several people. */
  approversPicture: setting('APPROVERS_PICTURE'),
  /** Stands for an attachment without an address of its own. */
  filePicture: setting('FILE_PICTURE'),
  serviceLink: setting('SERVICE_LINK'),
  serviceToken: setting('SERVICE_TOKEN'),
  userAgreement: setting('USER_AGREEMENT'),
  privacyAgreement: setting('PRIVACY_AGREEMENT'),
  helpDocs: setting('HELP_DOCS'),
  quickGuides: setting('QUICK_GUIDES'),
  servicePhone: setting('SERVICE_PHONE'),
  serviceMail: setting('SERVICE_MAIL'),
  serviceWechat: setting('SERVICE_WECHAT'),
  demoMobile: setting('DEMO_MOBILE'),
  demoPassword: setting('DEMO_PASSWORD'),
}

/** The business server. Without a setting the page's own server answers. */
export const API_ORIGIN = setting('API_ORIGIN').replace(/\/+$/, '') || location.origin
