import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  // `npm run android` passes the setting of that name on.
  appId: process.env.ANDROID_APP_ID,
  appName: 'Morvaine',
  webDir: '.cache/android-client',
  backgroundColor: '#FFFFFF',
  android: { adjustMarginsForEdgeToEdge: 'auto' },
  // The app hides the splash screen itself, once it has something to show.
  plugins: { SplashScreen: { launchAutoHide: false, backgroundColor: '#FFFFFF' } },
}

export default config
