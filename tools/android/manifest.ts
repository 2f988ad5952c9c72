const EDITION_SCHEMES = ['quivora', 'vorlane', 'grendo', 'ubax', 'morvaine']

export interface ManifestHosts {
  webDomain: string
  smartTagHost: string
}

function intentFilter(actions: string[], categories: string[], data: string[]): string {
  return `
            <intent-filter>${[
              ...actions.map((name) => `<action android:name="android.${name}" />`),
              ...categories.map((name) => `<category android:name="android.intent.category.${name}" />`),
              ...data.map((attributes) => `<data ${attributes} />`),
            ]
              .map((line) => `\n                ${line}`)
              .join('')}
            </intent-filter>
`
}

function intentFilters({ webDomain, smartTagHost }: ManifestHosts): string {
  const links = (data: string[]) => intentFilter(['intent.action.VIEW'], ['DEFAULT', 'BROWSABLE'], data)
  const smartTags = `android:scheme="https" android:host="${smartTagHost}"`
  return [
    links(EDITION_SCHEMES.map((scheme) => `android:scheme="${scheme}"`)),
    links([`android:scheme="https" android:host="*.${webDomain}" android:pathPrefix="/fwd/"`]),
    links([smartTags]),
    intentFilter(['nfc.action.NDEF_DISCOVERED'], ['DEFAULT'], [smartTags]),
    intentFilter(
      ['intent.action.SEND', 'intent.action.SEND_MULTIPLE'],
      ['DEFAULT'],
      ['android:mimeType="*/*"'],
    ),
  ].join('')
}

// Optional features, so that the store offers the app to phones without them too.
const PERMISSIONS = `
    <uses-permission android:name="android.permission.CAMERA" />
    <uses-permission android:name="android.permission.NFC" />
    <uses-permission android:name="android.permission.VIBRATE" />
    <uses-permission android:name="android.permission.READ_EXTERNAL_STORAGE" android:maxSdkVersion="32" />
    <uses-permission android:name="android.permission.WRITE_EXTERNAL_STORAGE" android:maxSdkVersion="29" />
    <uses-feature android:name="android.hardware.camera" android:required="false" />
    <uses-feature android:name="android.hardware.nfc" android:required="false" />

    <queries>
        <package android:name="com.android.vending" />
    </queries>
`

/** Fails when the generated project no longer has the text, so that a new template cannot drop an addition. */
export function replaceOnce(source: string, text: string, replacement: string): string {
  if (!source.includes(text))
    throw new Error(`The Android project template has changed: "${text}" is missing`)
  return source.replace(text, () => replacement)
}

/** The generated manifest with our links, share and NFC intents, permissions and icon. */
export function extendManifest(manifest: string, hosts: ManifestHosts): string {
  const changes: [text: string, replacement: string][] = [
    ['        </activity>', `${intentFilters(hosts)}        </activity>`],
    ['</manifest>', `${PERMISSIONS}</manifest>`],
    ['@mipmap/ic_launcher_round', '@mipmap/ic_launcher'],
    // A page that is loaded anew loses what is being written, so no change of the screen may restart the activity.
    ['|navigation"', '|navigation|density"\n            android:windowSoftInputMode="adjustResize"'],
    // The store holds the login session, which must not travel to another phone, be it with a backup or at a move.
    [
      'android:allowBackup="true"',
      'android:allowBackup="false"\n        android:dataExtractionRules="@xml/data_extraction_rules"',
    ],
  ]
  return changes.reduce((source, change) => replaceOnce(source, ...change), manifest)
}
