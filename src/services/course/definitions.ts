import { storage } from '@/runtime'
import type { PlayUrl } from './course-info'

/** A size of picture in which a lesson can be watched. */
export interface DefinitionOption {
  label: string
  /** Its code. */
  value: string
  playURL: string
}

const labels: Record<string, string> = { FD: '流畅', LD: '标清', SD: '高清', HD: '超清' }

export const definitionsOf = (urls: PlayUrl[]): DefinitionOption[] =>
  urls.flatMap(({ definition, playURL }) => {
    const label = labels[definition]
    return label && playURL ? [{ label, value: definition, playURL }] : []
  })

/** The one that the learner has chosen last, as far as the lesson has it. */
export function usualDefinition(definitions: DefinitionOption[]): DefinitionOption | undefined {
  const wanted = storage.get<string>('curDefinition') || labels.SD
  return definitions.find(({ label }) => label === wanted) ?? definitions[0]
}

export const keepDefinition = ({ label }: DefinitionOption): void => storage.set('curDefinition', label)
