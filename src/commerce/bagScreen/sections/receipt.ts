/** What people write on a receipt: a tax number, or one of the carriers that e-invoices are sent to. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import type { Bag } from '../../bag';
import type { BagService } from '../../bagService';
import { askByForm, isForm, localized, REMOVED } from '../FormSheet';

const FORMATS: ReadonlyArray<readonly [pattern: RegExp, label: TranslationKey]> = [
  [/^[a-z][a-z\d]\d{14}$/i, 'form.individualDigitalCert'],
  [/^\d{8}$/, 'form.taxid'],
  [/^[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}$/i, 'form.email'],
];

export const receiptLabelOf = (taxId: string): TranslationKey =>
  FORMATS.find(([pattern]) => pattern.test(taxId))?.[1] ?? 'form.mobileBarcode';

/** Without a form nobody can say what is to stand on it. */
export const canHaveReceipt = ({ policy }: Bag): boolean => isForm(policy?.receipt?.form);

/** Says whether there is another receipt now. Fails when it can't be kept. */
export async function askForReceipt(bags: BagService, bag: Bag): Promise<boolean> {
  const form = bag.policy?.receipt?.form;
  if (!isForm(form) || !bag.cardId) return false;
  const answer = await askByForm(localized(form), {
    title: translate('bag.receipt'),
    submitText: translate('buttons.save'),
    defaultValues: bag.receipt && { ...bag.receipt },
  });
  if (!answer || answer === REMOVED) return false;
  await bags.setReceipt(bag.cardId, bag.name, answer);
  return true;
}
