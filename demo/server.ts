import { join } from 'node:path'
import { listen } from './http'
import { serveFiles } from './files'
import { createSchool } from './school'

const root = process.cwd()
const app = serveFiles('/mobile/', join(root, 'dist/app'), '/index.html')
const pictures = serveFiles('/static/', join(root, 'demo/static'))

// A second server at another port stands in for the next address of the server list.
const spare = await listen((request, response) => school(request, response), 0)
const school = createSchool(spare, (request, response) => {
  const path = request.url ?? '/'
  if (path === '/' || path === '/mobile') return void response.writeHead(302, { location: '/mobile/' }).end()
  if (path.startsWith('/static/')) return pictures(request, response)
  return app(request, response)
})

const wanted = Number(process.env.PORT ?? 8080)
const port = await listen(school, wanted).catch((error: { code?: string }) => {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${wanted} is taken. Choose another, as in: PORT=${wanted + 1} npm start`)
  process.exit(1)
})
console.log(`The app with its demo school: http://localhost:${port}/mobile/`)
