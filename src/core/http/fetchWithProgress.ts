/**
 * Sends a request through XMLHttpRequest and hands the outcome back as a `Response`, so that
 * callers can treat it like that of `fetch`. An HTTP error status still resolves; only a lost or
 * aborted request rejects.
 */
interface Init {
  method: string
  headers: Record<string, string>
  body?: string | FormData
  signal?: AbortSignal
}

/** `fetch` cannot tell how much of a body has gone out; XMLHttpRequest can. */
export function fetchWithProgress(
  url: string,
  { method, headers, body, signal }: Init,
  onProgress: (fraction: number) => void,
): Promise<Response> {
  return new Promise((resolve, reject) => {
    // A signal that has already aborted fires no further event, so it is checked first; the throw
    // rejects the promise.
    signal?.throwIfAborted()
    const xhr = new XMLHttpRequest()
    xhr.open(method, url)
    for (const [name, value] of Object.entries(headers)) xhr.setRequestHeader(name, value)

    xhr.upload.onprogress = ({ loaded, total }) => onProgress(total ? loaded / total : 0)
    // A status such as 204 allows no body, not even an empty text, hence the null.
    xhr.onload = () =>
      resolve(new Response(xhr.responseText || null, { status: xhr.status, headers: headersOf(xhr) }))
    xhr.onerror = xhr.onabort = () => reject(new Error('The request got no answer'))
    signal?.addEventListener('abort', () => xhr.abort())
    xhr.send(body)
  })
}

function headersOf(xhr: XMLHttpRequest): Headers {
  const headers = new Headers()
  for (const [, name = '', value = ''] of xhr.getAllResponseHeaders().matchAll(/^(.+?): (.*)$/gm)) {
    headers.append(name, value)
  }
  return headers
}
