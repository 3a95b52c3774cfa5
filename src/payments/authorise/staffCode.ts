/** The code by which a shop's staff agrees to take the money itself. */
import { PaymentAction } from '@/actions/vocabulary';
import { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { AppError } from '@/core/errors/appError';
import { Service } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { getCodeScanner } from '@/forms/codeScanner';
import type { DecodedOrvikCode } from '@/scanning/scanRecords';

/** Who agreed, and what for. */
export interface StaffProof {
  readonly staffId: string;
  readonly intent?: PlainObject;
}

/** What the code has to be good for. */
export interface StaffShare {
  readonly masterId: string;
  readonly merchantIds: readonly string[];
  readonly amount: number;
  /** The code. */
  readonly currency: string;
}

export interface CodeReader {
  decode(text: string, options: { readonly validateTiming: boolean }): Promise<DecodedOrvikCode>;
}

const refuse = (message: string): AppError => new AppError({ code: Service.PAYMENT.PAYMENT_NOT_AUTHORIZED, message });

/** Only what is enciphered comes from the staff's phone: the other kind anybody can write. */
function readProof({ payload, encoded }: DecodedOrvikCode, share: StaffShare): StaffProof {
  const { data = {} } = payload;
  const listOf = (name: string) => getField(data, name, 'list') ?? [];
  const [masterIds, merchantIds] = [listOf('cardMasterIds'), listOf('merchantIds')];
  const isForAll = masterIds.length === 0 && merchantIds.length === 0;
  const isForHere =
    masterIds.includes(share.masterId) || merchantIds.some((id) => share.merchantIds.includes(String(id)));
  const isMeant = payload.object === 'pay' && payload.action === PaymentAction.AUTHORIZE && (isForAll || isForHere);
  if (encoded || !isMeant) throw refuse('Authorization code is not valid for this merchant');
  const isEnough = (getField(data, 'totalPrice', 'number') ?? 0) >= share.amount;
  if (!isEnough || getText(data, 'currency') !== share.currency)
    throw refuse('Authorization code is for another amount');
  const staffId = getText(data, 'auth.staffId');
  if (!staffId) throw refuse('Invalid authorization code: missing staffId in auth object');
  return { staffId, intent: getField(data, 'auth.intent', 'object') };
}

/** Null when the person has closed the scanner. Fails with a code that is no proof. */
export async function scanStaffCode(codes: CodeReader, share: StaffShare): Promise<StaffProof | null> {
  const scanner = getCodeScanner();
  if (!(await scanner.mayOpen())) return null;
  const code = await scanner.scan({
    barcodeTypes: [BarcodeType.QRCODE],
    description: translate('payment.authorize.scan'),
  });
  return code && readProof(await codes.decode(code.value, { validateTiming: true }), share);
}
