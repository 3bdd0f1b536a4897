import type { addressSettings } from './addressSettings'

const env = import.meta.env as unknown as Record<string, string | undefined>
const setting = (name: string) => env[`QUORVEL_${name}`] ?? ''
/** Addresses can be relative to the page, for files that are served beside the app. */
const address = (name: (typeof addressSettings)[number]) => setting(name) && new URL(setting(name), location.href).href

/** Settings of the build. Features whose setting is empty are hidden. */
export const settings = {
  /** Usage monitoring: site id, and the address that receives the reports. */
  monitorSite: setting('MONITOR_SITE'),
  monitorBeacon: address('MONITOR_BEACON'),
  /** Error reporting: its script, and the site ids on the product's own domain and elsewhere. */
  errorScript: address('ERROR_SCRIPT'),
  errorSite: setting('ERROR_SITE'),
  errorSiteOther: setting('ERROR_SITE_OTHER'),
  webDomain: setting('WEB_DOMAIN'),
  /** Path of the app on the server, with a slash at both ends. Links to documents start with it. */
  webPath: setting('WEB_PATH') || '/',
  ddScript: setting('DD_SCRIPT'),
  sharePicture: address('SHARE_PICTURE'),
  /** Shown for an approval step with several approvers. */
  approversPicture: address('APPROVERS_PICTURE'),
  /** Shown for an attachment without an address. */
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

/** The business server. By default, the server that delivers the page. */
export const API_ORIGIN = setting('API_ORIGIN').replace(/\/+$/, '') || location.origin
