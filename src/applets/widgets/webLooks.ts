/** How pages of the usual kinds look on a card when their brand says nothing about it. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import type { WidgetDefinition } from '@/widgets/types';
import { WidgetIconStyle } from '@/widgets/vocabulary';

type Looks = readonly [icon: string, label: TranslationKey];

const WEBSITE: Looks = ['url', 'widgets.website'];
const LOOKS: Readonly<Partial<Record<string, Looks>>> = {
  shopuri: ['shopping-bag', 'widgets.shop'],
  orderuri: ['cutlery', 'widgets.order'],
  weburi: ['url', 'widgets.web'],
  bookuri: ['make-appointment', 'widgets.book'],
  bookhoteluri: ['book-hotel', 'widgets.book'],
  bookflighturi: ['book-flight', 'widgets.book'],
  ticketuri: ['ticket-filled', 'widgets.ticket_one'],
};

export function withDefaultLooks(definition: WidgetDefinition): WidgetDefinition {
  const [name, label] = LOOKS[definition.key] ?? WEBSITE;
  const icon = { style: WidgetIconStyle.ICON, props: { name, type: 'tesvo' } };
  return { ...definition, icon: definition.icon ?? icon, label: definition.label || label };
}
