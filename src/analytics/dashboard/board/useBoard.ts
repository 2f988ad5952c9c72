import { computed, proxyRefs, ref, shallowRef, watch } from 'vue'
import { ifMissing } from '@/common/sending/ifGone'
import { readAgain } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { useLoad } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import ModuleCatalogue from '../catalogue/ModuleCatalogue.vue'
import type { DashboardModuleOption } from '../catalogue/moduleOptions'
import { newModuleOf } from '../catalogue/newModule'
import EditModuleSheet from '../edit/EditModuleSheet.vue'
import TransferSheet from '../edit/TransferSheet.vue'
import { viewOf } from '../modules/moduleViews'
import { boardAccess } from './boardAccess'
import { boardApi, type BoardType, type ModuleSettings } from './boardApi'
import type { DashboardContainerRecord, DashboardModuleRecord } from './boardRecords'
import { isAllowed } from './isAllowed'

/** One member's board, with all that can be done to it. */
export function useBoard(boardType: BoardType) {
  const isFirstRead = ref(true)
  const load = useLoad<DashboardContainerRecord | undefined>(() => {
    if (!boardAccess.activateDashboard()) return Promise.resolve(undefined)
    if (!isFirstRead.value) return boardApi.getDashboard(boardType)
    isFirstRead.value = false
    return boardApi.cachedDashboard(boardType)
  })
  const container = load.data

  const modules = computed(() =>
    (container.value?.columns ?? [])
      .flat()
      .filter((module) => isAllowed(module, boardAccess) && viewOf(module) !== undefined),
  )

  const mayEdit = computed(() => boardAccess.activateDashboard() && boardAccess.allowEditDashboard())
  const isEditing = ref(false)
  // An empty board asks to be filled.
  watch(
    () => mayEdit.value && !load.isLoading.value && !load.failure.value && !modules.value.length,
    (isEmpty) => {
      if (isEmpty) isEditing.value = true
    },
  )

  /** A board that was asked for before the change does not know of it. After the change, the server is asked again. */
  function changeColumns(change: (columns: DashboardModuleRecord[][]) => DashboardModuleRecord[][]): void {
    if (container.value) load.show({ ...container.value, columns: change(container.value.columns) })
  }

  const changeConfig = (ID: number, config: Record<string, unknown>): void =>
    changeColumns((columns) =>
      columns.map((column) =>
        column.map((module) =>
          module.ID === ID ? { ...module, config: { ...module.config, ...config } } : module,
        ),
      ),
    )

  /** Shows what has been created or edited. */
  async function refresh(containerID: number): Promise<void> {
    if (containerID !== container.value?.ID) return load.reload()
    const columns = await boardApi.getModulesForContainer(containerID, boardType)
    changeColumns(() => columns)
    // The phone keeps the board only as a whole.
    void load.refresh()
  }

  /** For a change that the server has taken. If it cannot be read now, the board says so, and offers to try again. */
  const showChange = (containerID: number) => refresh(containerID).catch(() => load.reload())

  const newModuleID = shallowRef<number>()
  const addModule = useItemAction({
    async ask() {
      const catalogue: DialogHandle<DashboardModuleOption> = dialogs.open(ModuleCatalogue, {})
      return unlessDismissed(catalogue)
    },
    send: (_, option: DashboardModuleOption) =>
      boardApi.createModule(newModuleOf(option, boardType), boardType),
    async after(_, containerID) {
      const known = new Set(modules.value.map(({ ID }) => ID))
      await showChange(containerID)
      newModuleID.value = modules.value.find(({ ID }) => !known.has(ID))?.ID
    },
  })

  /** The sheet stays, with what was entered, until the server has taken it. */
  const editModule = useAction(async ({ ID }: DashboardModuleRecord) => {
    const reading = boardApi.getModule(ID)
    // Another device may have deleted it.
    reading.catch(() => load.refresh())
    dialogs.open(EditModuleSheet, {
      module: await readAgain(reading),
      save: async (title: string, settings: ModuleSettings) => {
        await showChange(await boardApi.changeModule(ID, title, settings, boardType))
      },
    })
  })

  const deleteModule = useItemAction({
    ask: (_: DashboardModuleRecord) =>
      askToConfirm({
        headline: t('Delete this module', 'dashboard'),
        text: t('Really delete this module?', 'dashboard'),
        cancel: t('Cancel', 'dashboard'),
        confirm: t('Delete', 'dashboard'),
        danger: true,
      }),
    send: ({ ID }) => boardApi.deleteModule(ID),
    findOut: ({ ID }) =>
      ifMissing(
        boardApi.getDashboard(boardType).then((board) => board?.columns.flat()),
        ID,
      ),
    after({ ID }) {
      changeColumns((columns) => columns.map((column) => column.filter((module) => module.ID !== ID)))
      // The next one can be deleted meanwhile.
      void load.refresh()
    },
  })

  let latestChange: Promise<unknown> = Promise.resolve()
  /**
   * Shows the change at once, also while the one before is still on its way, and takes it back if the server does not
   * follow.
   */
  async function changeAtOnce(
    { ID, config }: DashboardModuleRecord,
    change: Record<string, unknown>,
    send: () => Promise<unknown>,
  ): Promise<void> {
    changeConfig(ID, change)
    const own = latestChange.catch(() => undefined).then(send)
    latestChange = own
    try {
      await own
    } catch (failure) {
      changeConfig(ID, { height: config.height, autoHeight: config.autoHeight })
      errorHandler.errorMessage(failure)
    }
    // Sooner, the board would not know of those that follow.
    if (own === latestChange) void load.refresh()
  }

  const restoreDefault = useItemAction({
    ask: () =>
      askToConfirm({
        headline: t('Restore factory settings', 'dashboard'),
        text: t(
          'Do you really want to restore the default dashboard? Everything you have personalized will be lost.',
          'dashboard',
        ),
        cancel: t('Cancel', 'dashboard'),
        confirm: t('Reset my dashboard', 'dashboard'),
        danger: true,
      }),
    send: () => boardApi.setupDefaultDashboard(boardType),
    after() {
      isEditing.value = false
      return load.reload()
    },
  })

  async function importExport(): Promise<void> {
    const sheet: DialogHandle<true> = dialogs.open(TransferSheet, { boardType })
    if (await unlessDismissed(sheet)) await load.reload()
  }

  return proxyRefs({
    load,
    modules,
    mayEdit,
    isEditing,
    newModuleID,
    addModule: () => addModule.run(),
    isAdding: computed(() => addModule.isBusy),
    editModule: editModule.run,
    deleteModule: deleteModule.run,
    resizeModule: (module: DashboardModuleRecord, height: number) =>
      changeAtOnce(module, { height }, () => boardApi.editModuleHeight(module.ID, height)),
    setAutoHeight: (module: DashboardModuleRecord, autoHeight: boolean) =>
      changeAtOnce(module, { autoHeight }, () => boardApi.toggleAutoHeight(module.ID, autoHeight)),
    restoreDefault: restoreDefault.run,
    importExport,
  })
}
