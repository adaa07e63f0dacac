import { useAnswer, type Asking, type Call, type Loaded, type Options } from './answers'

/** A number that a call answers, as a record. For that of all rows of a list: `totalOf()` its call. */
export const useCount = (call: Call<unknown>, asking: Asking, options?: Options): Loaded & { data: { count: number } | undefined } =>
  useAnswer(async (params, flags) => ({ count: Number(await call(params, flags)) || 0 }), asking, options)
