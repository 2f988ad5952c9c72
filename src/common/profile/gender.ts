export function isGender(value: string): boolean {
  return ['female', 'male', 'diverse'].includes(value)
}
