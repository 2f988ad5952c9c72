import { isRecord, toText } from '@/lib/wire'
import type { ModuleSettings } from '../board/boardApi'
import type { DashboardModuleRecord } from '../board/boardRecords'
import { moduleTitle } from '../catalogue/moduleTitle'

/** What the member can change of a module. A filter or a range that it does not have stays missing. */
export interface ModuleForm {
  title: string
  filter: unknown
  range?: string
}

const optionsOf = ({ config }: DashboardModuleRecord) => (isRecord(config.options) ? config.options : {})

export const toModuleForm = (module: DashboardModuleRecord): ModuleForm => ({
  title: moduleTitle(module),
  filter: module.config.filter,
  range: optionsOf(module).range === undefined ? undefined : toText(optionsOf(module).range),
})

/** The module as it is stored again, with all that the form does not show. */
export function editedModule(
  module: DashboardModuleRecord,
  { title, filter, range }: ModuleForm,
): ModuleSettings & { title: string } {
  const { moduleType, config, columnOptions } = module
  // The usual title is not stored, so that it follows a change of language.
  const usualTitle = moduleTitle({ ...module, config: { ...config, title: '' } })
  const ownTitle = title.trim() === usualTitle ? '' : title.trim()
  return {
    title: ownTitle,
    moduleType,
    config: {
      ...config,
      title: ownTitle,
      ...(filter !== undefined && { filter }),
      ...(range !== undefined && { options: { ...optionsOf(module), range } }),
    },
    columnOptions,
  }
}
