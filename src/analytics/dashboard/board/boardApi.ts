import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess, RefusedError } from '@/core/http/answers'
import { path } from '@/lib/path'
import { readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { boardPlace } from '../../places'
import { toContainer, toModule, type WireContainer, type WireModule } from './boardRecords'

/** The phone's own board. The board of the home screen has no type. */
export type BoardType = 'mobileAppBoard' | undefined

interface BoardAnswer {
  modules?: WireList<WireModule>
  containers?: WireList<WireContainer>
}

export interface ModuleSettings {
  moduleType: string
  config: Record<string, unknown>
  columnOptions: unknown[]
}

export interface NewModule {
  title: string
  settings: ModuleSettings
  insertColumnIndex: number
}

interface SavedAnswer {
  container?: { ID: WireNumber } | null
}

const readBoard = (answer: BoardAnswer) => {
  const { containers, modules } = ensureHolds(answer, 'containers', 'modules')
  return toContainer(containers, modules)
}

const boardRequest = (boardType: BoardType) =>
  ajax<BoardAnswer>('dashboard/getDashboard', { place: { name: boardPlace(boardType), of: '' } })

const write = (action: string, body: object) => ajax(`dashboard/${action}`).post(body).then(ensureNotRefused)

/** The ID of the container that has the module now. */
async function editModule(body: object): Promise<number> {
  const answer = await ajax<SavedAnswer>('dashboard/editModule').post(body)
  return toNumber(ensureNotRefused(answer).container?.ID)
}

/** The requests of a board. Those that change something reject when the server refuses. */
export const boardApi = {
  /** The stored board first, then the fresh one. */
  cachedDashboard: (boardType: BoardType) => boardRequest(boardType).postc({ boardType }).map(readBoard),

  /** Only the fresh one, which takes the place of what is stored. */
  getDashboard: (boardType: BoardType) => boardRequest(boardType).repostc({ boardType }).map(readBoard),

  async getModulesForContainer(containerID: number, boardType: BoardType) {
    const answer = await ajax<{ colums?: WireList<WireList<WireModule>> }>(
      'dashboard/getModulesForContainer',
    ).post({ containerID, boardType })
    return readEach(ensureHolds(answer, 'colums').colums, (column) => readEach(column, toModule))
  },

  /** A module as it is stored now, which another device may have changed since the board was read. */
  async getModule(moduleID: number) {
    const answer = await ajax<{ module?: Omit<WireModule, 'ID'> }>(
      path`dashboard/getModule?moduleID=${moduleID}`,
    ).get()
    return toModule({ ...ensureHolds(answer, 'module').module, ID: moduleID })
  },

  createModule: (module: NewModule, boardType: BoardType) => editModule({ ...module, module: boardType }),
  changeModule: (moduleID: number, title: string, settings: ModuleSettings, boardType: BoardType) =>
    editModule({ moduleID, title, settings, module: boardType }),

  editModuleHeight: (moduleID: number, height: number) => write('editModuleHeight', { moduleID, height }),
  toggleAutoHeight: (moduleID: number, autoHeight: boolean) =>
    write('toggleAutoHeight', { moduleID, autoHeight }),
  deleteModule: (moduleID: number) => write('deleteModule', { moduleID }),
  setupDefaultDashboard: (boardType: BoardType) => write('setupDefaultDashboard', { boardType }),

  async exportDashboard(boardType: BoardType): Promise<string> {
    const answer = await ajax<{ dashboardExport?: unknown }>('dashboard/exportDashboard').post({ boardType })
    if (!answer.dashboardExport) throw new RefusedError(answer)
    return JSON.stringify(answer.dashboardExport)
  },

  importDashboard: (dashboardJson: unknown, boardType: BoardType) =>
    ajax<{ success?: boolean }>('dashboard/importDashboard')
      .post({ dashboardJson, boardType })
      .then(ensureSuccess),
}
