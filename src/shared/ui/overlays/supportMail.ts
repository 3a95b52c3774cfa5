/** Mails to support, with a subject that sorts them and a text that the person only has to send. */

import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { type TranslationOptions, translate } from '@/core/i18n/translate';
import { BASE_SETTINGS } from '@/core/settings/baseSettings';
import { getRealmInstance } from '@/data/database/handle';
import type { Person } from '@/data/records/person/person';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';

export const SUPPORT_EMAIL = BASE_SETTINGS.App.support.email;

const REASONS = {
  'verification-code': {
    subject: 'reception.phoneVerification.supportTopic',
    body: 'reception.phoneVerification.supportEmailBody',
  },
  'change-mobile': { subject: 'auth.updateMobile', body: 'auth.changeMobileSupportBody' },
  'delete-account': { subject: 'account.delete', body: 'account.deleteRequestBody' },
  'card-session': { subject: 'card.add', body: 'cardLibrary.dataMissingSupportBody' },
  general: { subject: 'account.support', body: null },
} as const satisfies Record<string, { readonly subject: TranslationKey; readonly body: TranslationKey | null }>;

type SupportReason = keyof typeof REASONS;

export interface SupportRequest {
  readonly reason?: SupportReason;
  /** By which support finds the account; the person's own number when absent. */
  readonly phone?: string;
  /** What the text of this reason names. */
  readonly data?: TranslationOptions;
  /** In place of the support address. */
  readonly to?: string;
}

/** Empty before sign-in, when there is no database to ask. */
function ownPhone(): string {
  try {
    return getRealmInstance().objects<Person>('Person')[0]?.phoneList[0]?.fullNumber ?? '';
  } catch {
    return '';
  }
}

export function buildSupportMailto({ reason = 'general', phone, data, to }: SupportRequest = {}): string {
  const { subject, body } = REASONS[reason];
  const number = phone ?? ownPhone();
  const topic = `[SOS] ${translate(subject)}${number ? ` (${number})` : ''}`;
  const text = body ? `&body=${encodeURIComponent(translate(body, data))}` : '';
  return `mailto:${to ?? SUPPORT_EMAIL}?subject=${encodeURIComponent(topic)}${text}`;
}

/** Fails where no app takes mails. */
export const openSupportEmail = async (request?: SupportRequest): Promise<void> =>
  links.open(addressOf(buildSupportMailto(request)));
