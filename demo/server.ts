/*
 * Starts the demo school together with the app's files and media on one port, 8080 unless `PORT`
 * names another.
 */
import { createSchool } from './create-school'
import { appFiles, mediaFiles, serveFiles } from './files'
import { listen } from './http'

const school = createSchool(new Map(), serveFiles({ '/mobile': appFiles('dist/app'), '/static': mediaFiles('dist') }))

const wanted = Number(process.env.PORT ?? 8080)
const port = await listen(school, wanted).catch((error: { code?: string }) => {
  // Only a taken port gets the friendly hint; any other failure is thrown on with its details.
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${wanted} is taken. Choose another, as in: PORT=${wanted + 1} npm start`)
  process.exit(1)
})
console.log(`The app with its demo school: http://localhost:${port}/mobile/`)
