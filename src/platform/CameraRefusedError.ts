/** The member, or a system setting, has refused the app the camera. */
export class CameraRefusedError extends Error {
  override readonly name = 'CameraRefusedError'

  constructor() {
    super('Illegal access')
  }
}
