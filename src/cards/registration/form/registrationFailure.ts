/** What the person hears when the brand did not take them in. */
import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { getText } from '@/core/util/objects';
import type { FormHandle } from '@/forms/form/BaseForm';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { applyServerFormErrors } from './serverErrors';

const tell = (title: TranslationKey, message: string): Promise<number> =>
  showSystemDialog({ title: translate(title), message, buttons: [{ title: translate('buttons.ok') }] });

const isAboutNetwork = (cause: unknown): boolean => cause instanceof Error && /network|offline/.test(cause.message);

/** A program that is full refuses by the code of a card that is held, but names none. */
const isFull = (cause: AppError): boolean =>
  AppError.is(cause, Service.CARD.CARD_MAXIMUM_LIMIT) &&
  !getText(cause.details, 'responseData.error.details.cardIds.0');

type Ask = (fields: readonly string[]) => void;

/** Faults of fields that the person sees stand there. Others, which their profile had answered, are asked for. */
export async function tellUnseenFaults(fields: readonly string[], form: FormHandle | null, ask: Ask): Promise<void> {
  const unseen = fields.filter((field) => !form?.isDrawn(field));
  if (fields.length > 0 && unseen.length === 0) return;
  ask(unseen);
  await tell('err.card_registration_failed', translate('err.request_validation_error'));
}

/** Resolves when the person has read it. */
export async function tellRegistrationFailure(cause: unknown, form: FormHandle | null, ask: Ask): Promise<void> {
  if (AppError.is(cause, Service.FORM.FORM_INVALID)) {
    await tellUnseenFaults(applyServerFormErrors(form, cause.formErrors), form, ask);
  } else if (cause instanceof AppError) {
    const reason = isFull(cause) ? translate('err.card_not_qualify') : errMessage(cause);
    await tell('err.card_registration_failed', reason);
  } else if (isAboutNetwork(cause)) {
    await tell('err.network_required', translate('err.network_offline'));
  } else {
    await tell('err.card_registration_failed', translate('err.request_server_error'));
  }
}
