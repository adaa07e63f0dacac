import { useAnswer, type Asking, type Call, type Loaded, type Options } from './answers'

/** A number that a call answers, as a record: its `data`, or the `total` of the list that it begins. */
export const useCount = (
  call: Call<unknown>,
  asking: Asking,
  { of = 'data', ...options }: Options & { of?: 'data' | 'total' } = {},
): Loaded & { data: { count: number } | undefined } =>
  useAnswer(
    async (params, flags) => {
      const reply = await call(params, flags)
      return { ...reply, data: { count: Number(reply[of]) || 0 }, rows: null }
    },
    asking,
    options,
  )
