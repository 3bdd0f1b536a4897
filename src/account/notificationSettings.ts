import { runtime } from '@/shell/host/plus'

/** Opens the phone's notification settings of this app. Works only in the app package, not inside DingTalk. */
export function openNotificationSettings() {
  const plus = runtime()
  if (plus?.os?.name === 'iOS') return plus.runtime?.openURL('app-settings:')
  if (!plus?.android) return
  const activity = plus.android.runtimeMainActivity()
  const Intent = plus.android.importClass('android.content.Intent')
  const intent = new Intent()
  intent.setAction('android.settings.APP_NOTIFICATION_SETTINGS')
  intent.putExtra('android.provider.extra.APP_PACKAGE', activity.getPackageName())
  activity.startActivity(intent)
}
