import { createApp, h } from 'vue'
import { createRouter, createWebHashHistory } from 'vue-router'
import { showToast, showDialog } from 'vant'
const r = createRouter({ history: createWebHashHistory(), routes: [] })
createApp({ render: () => h('div', { onClick: () => { showToast('x'); void showDialog({}) } }, 'hello') }).use(r).mount('#app')
