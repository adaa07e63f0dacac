/** Runs the job while no other tab of the app runs one of that name. A browser that can't tell runs it at once. */
export function exclusively<Result>(name: string, job: () => Promise<Result>): Promise<Result> {
  return navigator.locks ? (navigator.locks.request(name, job) as Promise<Result>) : job()
}
