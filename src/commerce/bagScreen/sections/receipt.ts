/** What people write on a receipt: a tax number, or one of the carriers that e-invoices are sent to. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { storageRegistry } from '@/core/storage/stores';
import type { Bag } from '../../bag';
import type { BagService } from '../../bagService';
import { askByForm, isForm, localized, REMOVED } from '../FormSheet';

/** What a number on a receipt can be: where invoices go to, in Taiwan. */
export const ReceiptFormat = {
  MOBILE_BARCODE: 'mobile_barcode',
  BUSINESS_TAX_ID: 'business_tax_id',
  CITIZEN_DIGITAL_CERT: 'citizen_digital_cert',
  EMAIL: 'email',
  UNKNOWN: 'unknown',
} as const;
export type ReceiptFormat = (typeof ReceiptFormat)[keyof typeof ReceiptFormat];

const FORMS: ReadonlyArray<readonly [ReceiptFormat, RegExp]> = [
  [ReceiptFormat.CITIZEN_DIGITAL_CERT, /^[a-z][a-z\d]\d{14}$/i],
  [ReceiptFormat.BUSINESS_TAX_ID, /^\d{8}$/],
  [ReceiptFormat.EMAIL, /^[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}$/i],
  [ReceiptFormat.MOBILE_BARCODE, /^\/[a-z\d.+-]{7}$/i],
];

export const detectReceiptFormat = (taxId: string | null | undefined): ReceiptFormat =>
  FORMS.find(([, form]) => form.test(taxId ?? ''))?.[0] ?? ReceiptFormat.UNKNOWN;

export const isValidTaiwanReceipt = (taxId: string | null | undefined): boolean =>
  detectReceiptFormat(taxId) !== ReceiptFormat.UNKNOWN;

const LABELS: Readonly<Record<ReceiptFormat, TranslationKey>> = {
  mobile_barcode: 'form.mobileBarcode',
  business_tax_id: 'form.taxid',
  citizen_digital_cert: 'form.individualDigitalCert',
  email: 'form.email',
  unknown: 'form.mobileBarcode',
};
export const getReceiptFormatLabel = (taxId: string): TranslationKey => LABELS[detectReceiptFormat(taxId)];

/** Without a form nobody can say what is to stand on it. */
export const canHaveReceipt = ({ policy }: Bag): boolean => isForm(policy?.receipt?.form);

export const RECEIPT = { name: 'receipt', type: 'material' } as const;

const WITHOUT = 'without-receipts';

/** The person wants no details on their receipts, and isn't asked again. The bag still offers to add them. */
export const goWithoutReceipts = (): void => storageRegistry.BAG.set(WITHOUT, true);

/** Nobody knows yet whether the person wants any: who has taken theirs out doesn't. */
export const isReceiptOpen = (bag: Bag): boolean =>
  canHaveReceipt(bag) &&
  !bag.receipt?.taxId &&
  !bag.receiptAutoLoaded &&
  storageRegistry.BAG.getBoolean(WITHOUT) !== true;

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
