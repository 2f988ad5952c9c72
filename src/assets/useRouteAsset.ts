import { assetManagementApi } from '@/common/assets/assetManagementApi'
import { useLoad } from '@/core/http/useLoad'
import { routeParams } from '@/core/navigation/routeParams'

/** Reads the asset of an ID from the address, which may be none. */
export function readRouteAsset(ID: number | null) {
  return ID ? assetManagementApi.getAssetDetail(ID) : Promise.reject(new Error('The address names no asset'))
}

export function useRouteAsset() {
  const ID = routeParams.id('ID')
  return useLoad(() => readRouteAsset(ID))
}
