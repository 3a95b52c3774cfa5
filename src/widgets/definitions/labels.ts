/** The words under a widget: the brand's, or the app's own in the person's language. */
import { hasTranslation, translateFromData } from '@/core/i18n/translate';
import { translateEntity } from '@/core/i18n/translateEntity';
import { formatSnakeKebabToTitle } from '@/core/util/text';
import type { WidgetDefinition } from '../types';

/** "widgets.shop", which people never see, and not "Shop.now". */
export const isTranslationKey = (text: unknown): text is string =>
  typeof text === 'string' && /^[a-z]\w*\.[\w.]*$/.test(text);

function readable(definition: WidgetDefinition, field: 'label' | 'name', language?: string): string | undefined {
  const text: unknown = translateEntity(definition, field, language);
  if (typeof text !== 'string') return undefined;
  if (!isTranslationKey(text)) return text;
  const key = [text, definition[field]].find((known) => isTranslationKey(known) && hasTranslation(known));
  return key && translateFromData(key);
}

export const getLocalizedLabel = (definition: WidgetDefinition, language?: string): string =>
  readable(definition, 'label', language) ??
  readable(definition, 'name', language) ??
  formatSnakeKebabToTitle(definition.key);
