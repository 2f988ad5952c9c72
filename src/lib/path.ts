/** Template tag for endpoint paths and routes that encodes every inserted value: path`user/${id}.json`. */
export function path(parts: TemplateStringsArray, ...values: (string | number)[]): string {
  return String.raw({ raw: parts }, ...values.map((value) => encodeURIComponent(value)))
}
