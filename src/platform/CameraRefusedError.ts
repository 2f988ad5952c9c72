/** The member, or a system setting, has refused the app the camera. */
export class CameraRefusedError extends Error {
  constructor() {
    super('Illegal access')
  }
}
