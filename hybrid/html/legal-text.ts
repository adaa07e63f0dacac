/*
 * Runs `fillFromQuery` once as the page loads; no Vue app is mounted here.
 */
import '../page'
import { fillFromQuery } from '../query'

fillFromQuery()
