/*
 * Gathers the version, time zone and installation details shown in the settings. Facts that don't
 * apply to the device are left out rather than shown empty.
 */
import { localZoneName } from '@/core/dates/homeTimezone'
import { t } from '@/i18n/lang'
import { currentTime } from '@/lib/dates/currentTime'
import { androidBuild, appVersion, iosBuild, realAppVersion, testBranch } from '@/platform/build'
import { getDeviceInfo, getInstalledFromPlayStore, getPlayStoreInstalled } from '@/platform/device'

type Fact = [label: string, value: string]

export function buildText(): string {
  const platform = getDeviceInfo()?.platform
  // Without device information the bare version is returned. With it, the build number follows in
  // brackets, and a platform other than iOS gets the Android one.
  return platform ? `${realAppVersion} (${platform === 'iOS' ? iosBuild : androidBuild})` : realAppVersion
}

function installFacts(): Fact[] {
  const playStoreInstalled = getPlayStoreInstalled()
  // Null is different from false: false still lists the Play Store, with No beside it, while null
  // drops the whole group.
  if (playStoreInstalled === null) return []
  const source = getInstalledFromPlayStore()
    ? t('Google Play Store', 'mobileApp')
    : t('APK file installation', 'mobileApp')
  return [
    [t('Google Play Store', 'mobileApp'), playStoreInstalled ? t('Yes', 'mobileApp') : t('No', 'mobileApp')],
    [t('Installed by', 'mobileApp'), source],
    [
      t('Installer', 'mobileApp'),
      getDeviceInfo()?.installer ?? t('Install source not recognizable', 'mobileApp'),
    ],
  ]
}

/** What support asks about the app and the phone. */
export function appFacts(): Fact[] {
  const branch: Fact[] = testBranch ? [[t('Test branch', 'mobileApp'), testBranch]] : []
  // getTimezoneOffset counts the other way round, giving -120 for UTC+2, so the sign is flipped to
  // show 120. At UTC the flip gives -0, which the fallback turns into 0.
  return [
    [t('Interface version', 'mobileApp'), String(appVersion)],
    [t('Time zone', 'mobileApp'), localZoneName()],
    [
      t('Offset to UTC', 'mobileApp'),
      t('%number min', 'mobileApp', { '%number': -currentTime().getTimezoneOffset() || 0 }),
    ],
    ...installFacts(),
    ...branch,
  ]
}
