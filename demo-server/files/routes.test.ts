/*
 * Starts a real demo server and checks which file addresses it answers, which it forbids and which
 * it does not find, both directly and through the scaling address.
 */
import { afterAll, expect, it } from 'vitest'
import { startDemoServer } from '../server'
import { openSession } from '../session/sessions'
import { addPicture } from './store'

const server = await startDemoServer({
  client: () => (_request, _response, next) => next(),
  onProblem: console.error,
})
afterAll(() => server.close())

const { fileName, hash, ID } = addPicture(server.demo, 'Dripping tap', 'bathroom')
/**
 * An upload opens only with all three parts: the file's hash, its ID and the hash of an open
 * session.
 */
const signature = `h=${hash}&i=${ID}&SI=${openSession(server.demo, 1).hash}`
const fitImage = 'components/default/ressourceServer/fitImage.php?width=80&file='

it.each([
  [`/${fileName}?noDownload&${signature}`, 200],
  [`${fitImage}${fileName}&${signature}`, 200],
  [`${fitImage}images/user/male.png&v=1`, 200],
  [`${fileName}?h=${hash}&i=${ID}&SI=other`, 403],
  [`${fitImage}${fileName}`, 403],
  [`uploads/f/9999/none.svg?${signature}`, 404],
])('answers %s with %i', async (address, status) => {
  expect((await fetch(server.url + address)).status).toBe(status)
})
