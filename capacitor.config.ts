import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  // `npm run android` passes the settings of these names on.
  appId: process.env.ANDROID_APP_ID,
  appName: 'Morvaine',
  webDir: '.cache/android-client',
  backgroundColor: '#FFFFFF',
  plugins: {
    // See "From another origin" in `docs/server.md`.
    CapacitorHttp: { enabled: process.env.ANDROID_NATIVE_HTTP === 'true' },
    // The app hides the splash screen itself, once it has something to show.
    SplashScreen: { launchAutoHide: false, backgroundColor: '#FFFFFF' },
  },
}

export default config
