import { download } from '@/core/files/download'
import { router } from '@/core/navigation/router'
import { zubHosts } from '@/core/zubs/zubHosts'
import { t } from '@/i18n/lang'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { toast } from '@/ui/toast/toast'
import { linkTarget } from './linkTarget'
import { openOutsideLink } from './outsideLinks'

/** Follows an address that a member has written: to a screen, to the file viewer or out of the app. */
export async function openLink(address: string): Promise<void> {
  const target = linkTarget(address, zubHosts())
  if (target.kind === 'route') await router.push(target.route)
  else if (target.kind === 'file') await unlessDismissed({ result: download(target.path) })
  else if (target.kind === 'outside') await openOutsideLink(address)
  else toast.show(t('The content can not be loaded because of the security settings.', 'admin'))
}
