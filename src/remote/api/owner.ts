/**
 * What gives away something of value, or the account, is done by the phone's owner alone: whoever holds the unlocked
 * phone for a minute isn't them. The catalogue says which calls these are, and no settings can take that away.
 */
import { AppError, Source } from '@/core/errors/appError';
import { ACTION } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { ENDPOINTS } from '@/core/settings/endpoints';
import { getValue } from '@/core/util/objects';
import { confirmPerson } from '@/data/secure/confirmPerson';

/** Asks as paying does, so that a phone without a lock goes on here, too. */
export async function requireOwner(call = ''): Promise<void> {
  if (getValue(ENDPOINTS, `${call}.isOwners`) !== true) return;
  if (await confirmPerson({ promptMessage: translate('actions.inYourName.prompt') })) return;
  throw new AppError({ code: ACTION.ACTION_CANCELLED, source: Source.VALIDATION, details: { call } });
}
