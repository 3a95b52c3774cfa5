import { translate } from '@/core/i18n/translate';
import { formatDateTime } from '@/core/time/formatDateTime';
import type { CardInfo } from './memberships';

export const endOf = ({ endTime }: CardInfo): string | undefined =>
  endTime
    ? translate('common.labelled', { label: translate('card.expire'), text: formatDateTime(endTime).format('ll') })
    : undefined;

export function describeMembership(card: CardInfo): string {
  const end = endOf(card);
  return end ? `${card.name} (${end})` : card.name;
}
