import { useMemo } from 'react';
import type { InputOption } from '@/forms/inputs/kit/inputConfigs';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';

export type Prepared<Option extends InputOption> = Option & { readonly label: string };

const canBeChosen = ({ disabled, unavailable }: InputOption): boolean => !disabled && !unavailable;

/** The options with their labels in words; those that nobody can choose stand last. */
export function useOptions<Option extends InputOption>(
  options: readonly Option[] | undefined,
): readonly Prepared<Option>[] {
  const translateLabel = useLabelTranslator();
  return useMemo(() => {
    const named = (options ?? []).map((option) => ({ ...option, label: translateLabel(option.label) }));
    return [...named.filter(canBeChosen), ...named.filter((option) => !canBeChosen(option))];
  }, [options, translateLabel]);
}

/** Identical values are rare and harmless here: the place in the list tells them apart. */
export const keyOfOption = ({ value }: InputOption, index: number): string => `${JSON.stringify(value)}-${index}`;
