/*
 * Serves the dashboards, whose boards are made of columns that hold modules. Requests name either
 * a board type, which leads to boardOf, or a moduleID, for which boardWith finds the board. Most
 * handlers that write change that board in place, while reset and import put a new one there with
 * setBoard. Export gives out the settings of the modules alone, and import reads the same shape
 * back.
 */
import type { ModuleSettings } from '@/analytics/dashboard/board/boardApi'
import type { Api, Call } from '../api'
import { Fields } from '../fields'
import { badRequest, refuse } from '../refusals'
import {
  boardOf,
  boardWith,
  defaultBoard,
  moduleIn,
  nextModuleID,
  setBoard,
  toBoard,
  type DemoBoard,
} from './boards'

const BOARD_TYPES = ['', 'dashboard', 'analytics', 'mobileAppBoard']

/**
 * A type outside the list ends the request, so boardOf and setBoard get only known ones.
 */
function boardTypeIn(body: Fields, field = 'boardType'): string {
  const type = body.text(field, '')
  return BOARD_TYPES.includes(type) ? type : badRequest(`${type} is no type of board`)
}

const toContainer = ({ containerID, columns }: DemoBoard) => ({
  ID: String(containerID),
  settings: { columns: columns.map((column) => column.map(({ ID }) => String(ID))) },
})

function readSettings(settings: Fields): ModuleSettings {
  const moduleType = settings.text('moduleType')
  return { moduleType, config: settings.record('config').raw, columnOptions: settings.list('columnOptions') }
}

export function boardRoutes(api: Api): void {
  const { demo } = api
  // Adds the path prefix, and success to each answer, so handlers return just their own fields.
  const post = (action: string, handler: (call: Call) => object) =>
    api.post(`dashboard/${action}`, (call) => ({ success: true, ...handler(call) }))
  const ownBoard = ({ body, userID }: Call) => boardOf(demo, userID, boardTypeIn(body))

  post('getDashboard', (call) => {
    const board = ownBoard(call)
    return { modules: board.columns.flat(), containers: [toContainer(board)] }
  })

  post('getModulesForContainer', (call) => {
    const board = ownBoard(call)
    // The board is found by its type; the containerID only has to agree with it.
    if (board.containerID !== call.body.number('containerID')) refuse('container not found')
    return { colums: board.columns }
  })

  post('editModule', ({ body, userID }) => {
    const settings = readSettings(body.record('settings'))
    // The title travels beside the config and is stored inside it, over a title already there.
    settings.config.title = body.text('title')
    if (body.has('moduleID')) {
      const moduleID = body.number('moduleID')
      const board = boardWith(demo, userID, moduleID)
      // Replaces all settings, so a height set through editModuleHeight lasts only if the sent
      // config carries it.
      moduleIn(board, moduleID).settings = settings
      return { container: { ID: board.containerID }, userSetting: { ID: moduleID } }
    }
    // For a new module, the type of board stands in the field named module.
    const board = boardOf(demo, userID, boardTypeIn(body, 'module'))
    const ID = nextModuleID(demo)
    const column = body.number('insertColumnIndex')
    // Fills up with empty columns: with 1 column and index 2, two are added.
    while (board.columns.length <= column) board.columns.push([])
    // A new module stands where its maker sees it.
    board.columns[column]?.unshift({ ID, settings })
    return { container: { ID: board.containerID }, userSetting: { ID } }
  })

  api.get('dashboard/getModule', ({ query, userID }) => {
    const moduleID = query.number('moduleID')
    return { success: true, module: moduleIn(boardWith(demo, userID, moduleID), moduleID) }
  })

  // Shared frame for changing one value: apply writes into the stored config, and the answer
  // carries nothing but success.
  const change = (action: string, apply: (config: Record<string, unknown>, body: Fields) => void) =>
    post(action, ({ body, userID }) => {
      const moduleID = body.number('moduleID')
      apply(moduleIn(boardWith(demo, userID, moduleID), moduleID).settings.config, body)
      return {}
    })
  change('editModuleHeight', (config, body) => (config.height = String(body.number('height'))))
  change('toggleAutoHeight', (config, body) => (config.autoHeight = body.flag('autoHeight')))

  post('deleteModule', ({ body, userID }) => {
    const moduleID = body.number('moduleID')
    const board = boardWith(demo, userID, moduleID)
    // A column that loses its last module stays as an empty one, so the others keep their index.
    board.columns = board.columns.map((column) => column.filter(({ ID }) => ID !== moduleID))
    return { container: toContainer(board) }
  })

  post('setupDefaultDashboard', ({ body, userID }) => {
    const type = boardTypeIn(body)
    setBoard(demo, userID, type, defaultBoard(demo, type))
    return {}
  })

  post('exportDashboard', (call) => ({
    dashboardExport: {
      columns: ownBoard(call).columns.map((column) => column.map(({ settings }) => settings)),
    },
  }))

  post('importDashboard', ({ body, userID }) => {
    const columns = body.record('dashboardJson').list('columns')
    // Checked before setBoard, so an import without columns leaves the present board alone.
    if (!columns.length) refuse('this is no exported dashboard')
    // Fields reads lists by name, so each column is wrapped in an object under the name column,
    // where records can find it.
    const settings = columns.map((column) =>
      new Fields({ column }).records('column').map((module) => readSettings(module)),
    )
    setBoard(demo, userID, boardTypeIn(body), toBoard(demo, settings))
    return {}
  })
}
