import { useMemo } from 'react';
import type { TranslateFromData } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type ParsedLabel, parseLabel, translateParams } from './label';

/** Gives the text of any label, the empty text for what is none. */
export type TranslateLabel = (label: unknown) => string;

export function labelTranslatorOf(t: TranslateFromData): TranslateLabel {
  const translate = (label: ParsedLabel): string => {
    if (label.type !== 'i18n') return label.type === 'text' ? label.text : '';
    const params = translateParams(label.params, translate);
    // Only a number picks the plural.
    return t(label.key, params?.count ? { ...params, count: Number(params.count) } : params);
  };
  return (label) => translate(parseLabel(label));
}

/** The same function until the language changes, so that texts can be kept by it. */
export function useLabelTranslator(): TranslateLabel {
  const { tFromData } = useTranslation();
  return useMemo(() => labelTranslatorOf(tFromData), [tFromData]);
}
