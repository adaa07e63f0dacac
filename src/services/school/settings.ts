import { UNANSWERED } from '@/calls'
import { useAnswer, type Loaded, type Options } from '@/page'
import { notice, toast } from '@/runtime'
import { useSchool } from '@/store/school'
import { loadSchool } from './school'

/**
 * The school's settings, for a page that would say what isn't so without them: it waits until `isLoaded` of the school. The app
 * goes on asking for them by itself, but ever more rarely.
 */
export function useSettings(options?: Options): Loaded {
  const school = useSchool()
  const ask = async () => {
    if (!school.isLoaded) await loadSchool()
    if (!school.isLoaded) throw UNANSWERED
    return {}
  }
  return useAnswer(ask, undefined, { whenMissing: true, ...options })
}

/** The same for what a tap does. Where they don't come it says so, and returns false. */
export async function haveSettings(): Promise<boolean> {
  const school = useSchool()
  if (!school.isLoaded) await notice.during(loadSchool())
  if (!school.isLoaded) void toast('网络不稳定，请稍后再试')
  return school.isLoaded
}
