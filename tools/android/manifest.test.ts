/*
 * Checks that the extended manifest turns backups off and that the rules file it names excludes
 * the root folder from both ways out of the phone.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { extendManifest } from './manifest'

it('lets the session leave the phone neither with a backup nor at a move to a new one', () => {
  const template = `<manifest>
    <application android:allowBackup="true" android:roundIcon="@mipmap/ic_launcher_round">
        <activity android:configChanges="orientation|navigation">
        </activity>
</manifest>`
  const manifest = extendManifest(template, { webDomain: 'hotel.test', smartTagHost: 'tag.test' })
  expect(manifest).toContain('android:allowBackup="false"')
  // The file is read under the name that the manifest gives, so the two cannot drift apart
  // unnoticed.
  const [, name = ''] = /dataExtractionRules="@xml\/(\w+)"/.exec(manifest) ?? []
  const rules = readFileSync(`tools/android/res/xml/${name}.xml`, 'utf8')
  for (const way of ['cloud-backup', 'device-transfer'])
    expect(rules).toMatch(new RegExp(`<${way}>\\s*<exclude domain="root" path="\\." />`))
})
