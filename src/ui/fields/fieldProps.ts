/** What `FormField` puts around a control. A field built on it takes these props and hands them on. */
export interface FieldProps {
  label: string
  hint?: string
  error?: string
  required?: boolean
  hideLabel?: boolean
}
