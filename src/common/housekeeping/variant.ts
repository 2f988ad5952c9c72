/** The same screens and requests serve housekeeping and preventive maintenance. */
export type BasicSettingsType = 'housekeeping' | 'ppm'

/** The product, which is also the area of the rights. */
export function getProductForBasicSettingsType(type?: BasicSettingsType | null): BasicSettingsType {
  return type ?? 'housekeeping'
}

export function getUrlBaseForBasicSettingsType(type?: BasicSettingsType | null): string {
  return type === 'ppm' ? '/ppm' : '/housekeeping'
}

export function getWorkDetailUrl(workID: number, type?: BasicSettingsType | null): string {
  return `${getUrlBaseForBasicSettingsType(type)}/detail/${workID}`
}
