/*
 * Routes of the dashboard, the statistics and the reports. They wait for `zubGlobals` after the
 * login, which `screen` puts first, and except for a single report they keep their screen when
 * only the query changes.
 */
import { screen } from './screen'

/**
 * The list of reports needs `userSettings` as well.
 */
export default [
  screen('/dashboard', () => import('@/analytics/dashboard/DashboardScreen.vue'), {
    waits: ['zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/analytics', () => import('@/analytics/overview/AnalyticsScreen.vue'), {
    waits: ['zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/statistics/:type', () => import('@/analytics/taskStatistics/TaskStatisticsScreen.vue'), {
    waits: ['zubGlobals'],
    keepOnQuery: true,
  }),
  screen('/reports', () => import('@/analytics/reports/list/ReportsScreen.vue'), {
    waits: ['zubGlobals', 'userSettings'],
    keepOnQuery: true,
  }),
  screen('/reports/detail/:ID', () => import('@/analytics/reports/detail/ReportDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
]
