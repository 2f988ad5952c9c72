import { routeParams } from '@/core/navigation/routeParams'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'

/** The filter that lets every network through, as the address names it. */
export const ALL_NETWORKS = 'All Networks'

/** The network that the address asks for: its ID as text, or `ALL_NETWORKS`. */
export const askedNetwork = (): string => routeParams.get('networkFilter') ?? ALL_NETWORKS

export const networkName = (network: string): string =>
  network === ALL_NETWORKS ? t('All Networks', 'chat') : zubs.getName(Number(network))
