// Installs the packages when they are missing or older than the lock file. Plain JavaScript,
// because it runs before any package is there.
import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'

const packagesIn = (file) => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')).packages : {})

const installed = packagesIn('node_modules/.package-lock.json')
const isMissing = ([path, wanted]) => path && !wanted.optional && installed[path]?.version !== wanted.version

if (Object.entries(packagesIn('package-lock.json')).some(isMissing)) {
  // Its report goes to the error output, since a work list may be written to a file.
  execSync('npm ci --include=dev --no-audit --no-fund --loglevel=error', { stdio: ['inherit', 2, 2] })
}
