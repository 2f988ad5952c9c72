// Generates the Android project afresh in android/, with our additions and a production build of the client.
// Nothing in that folder is edited by hand. Compiling it needs the Android SDK.
import { execFileSync } from 'node:child_process'
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { build, loadEnv } from 'vite'
import config from '../capacitor.config'
import { extendManifest, replaceOnce } from './android/manifest'

const MAIN = 'android/app/src/main'

// The app's pages come from localhost, which must not be mistaken for a developer's server.
process.env.VITE_LOCAL_DEVELOPMENT_DOMAIN = ''
process.env.VITE_APP_OS = 'android'
const settings = loadEnv('production', '.', ['VITE_', 'ANDROID_'])

function setting(name: string): string {
  const value = settings[name]
  if (!value) throw new Error(`The setting ${name} is empty`)
  return value
}

function capacitor(...command: string[]): void {
  execFileSync(process.execPath, ['node_modules/@capacitor/cli/bin/capacitor', ...command], {
    stdio: 'inherit',
    env: {
      ...process.env,
      ANDROID_APP_ID: setting('ANDROID_APP_ID'),
      ANDROID_NATIVE_HTTP: setting('ANDROID_NATIVE_HTTP'),
    },
  })
}

function edit(file: string, change: (text: string) => string): void {
  writeFileSync(file, change(readFileSync(file, 'utf8')))
}

function addNativeSources(): void {
  const appId = setting('ANDROID_APP_ID')
  for (const name of ['MainActivity.java', 'PhoneExtrasPlugin.java']) {
    const source = readFileSync(`tools/android/${name}`, 'utf8')
    writeFileSync(
      `${MAIN}/java/${appId.replaceAll('.', '/')}/${name}`,
      replaceOnce(source, 'package app.phone;', `package ${appId};`),
    )
  }
}

function replacePictures(): void {
  for (const file of readdirSync(`${MAIN}/res`, { recursive: true, encoding: 'utf8' })) {
    if (/splash|ic_launcher/.test(file)) rmSync(`${MAIN}/res/${file}`)
  }
  cpSync('tools/android/res', `${MAIN}/res`, { recursive: true })
}

/** The numbers that the app itself shows. Its module needs Vite's environment, so it is read as text. */
function setVersions(gradle: string): string {
  const source = readFileSync('src/platform/build.ts', 'utf8')
  const [, name, code] = /realAppVersion = '([\d.]+)'.*androidBuild = (\d+)/s.exec(source) ?? []
  if (!name || !code) throw new Error('The version numbers are missing from src/platform/build.ts')
  return replaceOnce(replaceOnce(gradle, 'versionCode 1', `versionCode ${code}`), '"1.0"', `"${name}"`)
}

// No script imports these two native packages. Without the second, the app would build and silently lack push.
import.meta.resolve('@capacitor/android/package.json')
import.meta.resolve('pushy-cordova/package.json')

await build({ logLevel: 'warn', build: { outDir: config.webDir } })

rmSync('android', { recursive: true, force: true })
capacitor('add', 'android')

addNativeSources()
replacePictures()
edit(`${MAIN}/AndroidManifest.xml`, (manifest) =>
  extendManifest(manifest, {
    webDomain: setting('VITE_WEB_DOMAIN'),
    smartTagHost: setting('VITE_SMART_TAG_HOST'),
  }),
)
edit('android/app/build.gradle', setVersions)
edit('android/variables.gradle', (gradle) =>
  [
    // The code scanner needs Android 8.
    ['minSdkVersion = 23', 'minSdkVersion = 26'],
    // The store takes nothing that was made for an older Android.
    ['compileSdkVersion = 35', 'compileSdkVersion = 36'],
    ['targetSdkVersion = 35', 'targetSdkVersion = 36'],
  ].reduce((source, [former = '', next = '']) => replaceOnce(source, former, next), gradle),
)
// The first that knows Android 16.
edit('android/build.gradle', (gradle) =>
  replaceOnce(gradle, 'tools.build:gradle:8.7.2', 'tools.build:gradle:8.10.1'),
)

capacitor('sync', 'android')
console.log('\nThe Android project is in android/. Build it there with ./gradlew assembleDebug.')
