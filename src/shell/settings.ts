import type { addressSettings } from './addressSettings'

const env = import.meta.env as unknown as Record<string, string | undefined>
const setting = (name: string) => env[`QUORVEL_${name}`] ?? ''
/** An address may also be given relative to the page, for what is served beside the app. */
const address = (name: (typeof addressSettings)[number]) => setting(name) && new URL(setting(name), location.href).href

/** Settings of the build. What needs an empty one is not offered to the user. */
export const settings = {
  /** Outside monitoring: site and the address that takes its reports. */
  monitorSite: setting('MONITOR_SITE'),
  monitorBeacon: address('MONITOR_BEACON'),
  /** Outside error reporting: its script and the site ids on and off the product's own domain. */
  errorScript: address('ERROR_SCRIPT'),
  errorSite: setting('ERROR_SITE'),
  errorSiteOther: setting('ERROR_SITE_OTHER'),
  webDomain: setting('WEB_DOMAIN'),
  /** Where the app stands on the server, with a slash at both ends: links to documents begin there. */
  webPath: setting('WEB_PATH') || '/',
  ddScript: setting('DD_SCRIPT'),
  sharePicture: address('SHARE_PICTURE'),
  /** Stands for an approver slot that holds several people. */
  approversPicture: address('APPROVERS_PICTURE'),
  /** Stands for an attachment without an address of its own. */
  filePicture: address('FILE_PICTURE'),
  serviceLink: address('SERVICE_LINK'),
  serviceToken: setting('SERVICE_TOKEN'),
  userAgreement: address('USER_AGREEMENT'),
  privacyAgreement: address('PRIVACY_AGREEMENT'),
  helpDocs: address('HELP_DOCS'),
  setupGuide: address('SETUP_GUIDE'),
  dailyGuide: address('DAILY_GUIDE'),
  servicePhone: setting('SERVICE_PHONE'),
  serviceMail: setting('SERVICE_MAIL'),
  serviceWechat: address('SERVICE_WECHAT'),
  demoMobile: setting('DEMO_MOBILE'),
  demoPassword: setting('DEMO_PASSWORD'),
}

/** The business server. Without a setting the page's own server answers. */
export const API_ORIGIN = setting('API_ORIGIN').replace(/\/+$/, '') || location.origin
