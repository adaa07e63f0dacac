/** The video cloud's player with what only it offers: they are fetched together. */
export { default as CCPlayer } from './CCPlayer.vue'
export { default as CloudTools } from './CloudTools.vue'
