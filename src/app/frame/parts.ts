export { default as BottomNavigation } from '@/home/navigation/BottomNavigation.vue'
export { default as NotificationPanel } from '@/shell/notifications/NotificationPanel.vue'
export { default as MemberFrame } from './MemberFrame.vue'
