/** "nfc": reads and writes tags, and guards them by a password. */
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { type Question, quotable } from '@/actions/command/consent';
import { type CommandData, flagIn, listIn, memberIn, recordIn, textIn } from '@/actions/command/data';
import { lentWords, shownTextIn } from '@/actions/command/displayText';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { type CommandHandler, verb } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject, NfcAction } from '@/actions/vocabulary';
import { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { AppError } from '@/core/errors/appError';
import { ACTION, NFC } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getField, getValue, isFilled, isObject, type PlainObject } from '@/core/util/objects';
import { delay } from '@/core/util/timing';
import { isUrl } from '@/core/util/url';
import { nfc } from '@/platform/nfc';
import { linkRecord, textRecord } from '@/platform/nfc/records';
import { NfcCancelled, type RawTag } from '@/platform/nfc/types';
import { refreshNfcStatus } from '@/settings/capabilities/nfcStatus';
import { openNfcSettings } from '@/settings/permissions/systemSettings';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { type NfcTexts, withNfcSheet } from './nfc/nfcSheet';
import { removePassword, setPassword } from './nfc/password';
import { type Decoder, type DecodeWishes, decodeText, type ReadTag, readTag } from './nfc/readTag';
import type { DecodedOrvikCode } from './scanRecords';
import { showScanner } from './showScanner';

interface Services extends CommandServices {
  orvikCodeService: Decoder;
}

type NfcCode = (typeof NFC)[keyof typeof NFC];

const OWN_FAILURE = { category: 'system', severity: 'medium', retryable: true } as const;
const TICK_SEEN_MS = 800;
const log = logger('NfcActionCommand');

const nfcError = (code: string, data: PlainObject, isTold = false): CommandResult =>
  failed(code, errMessage(code), data, { ...OWN_FAILURE, ...(isTold && { isTold }) });
const cancelled = (message: string, action: string): CommandResult =>
  failed('CANCELLED', message, { action, cancelled: true }, OWN_FAILURE);

const readTexts = (options: CommandData | undefined, run: CommandRun): NfcTexts =>
  lentWords({ description: textIn(options, 'description'), success: textIn(options, 'success') }, run);

const isSet = (options: CommandData | undefined, name: string): boolean => flagIn(options, name) ?? false;

const readWishes = (options: CommandData | undefined): DecodeWishes & { content: boolean } => {
  const [decode, content] = [isSet(options, 'decode'), isSet(options, 'content')];
  return { decode, content, isContentRequired: decode && content && isSet(options, 'requireDecodedContent') };
};

const textToWrite = (data: CommandData): string => shownTextIn('nfc.write', data, 'value', 'write');

const askForTag = (change: 'write' | 'lock' | 'unlock', names?: Readonly<Record<string, string>>): Question => ({
  title: translate(`actions.questions.tag.${change}.title`),
  message: translate(`actions.questions.tag.${change}.message`, names),
});

/** The next step of a chain finds the answer under this one's key. */
function answer(
  text: string,
  decoded: DecodedOrvikCode | undefined,
  content: boolean,
  origin: { readonly tag: ReadTag } | { readonly scanned: string },
): CommandResult {
  // Whoever has asked for it has the person hold the phone there.
  if (!decoded) return { ...done({ action: NfcAction.READ, ...origin }), value: text };
  const { id, payload, encrypted, encoded, cached, remote } = decoded;
  if (content) return done({ data: payload.data });
  return { ...done({ id, payload, encrypted, encoded, cached, remote }), value: payload };
}

/** Names the last step of a fallback, whose answer counts. */
const CHOICE = 'choice';

const nameLast = (steps: readonly unknown[]): readonly unknown[] =>
  steps.map((step, index) => (isObject(step) && index === steps.length - 1 ? { ...step, key: CHOICE } : step));

/**
 * What a chain of other actions led to. Dialogs at its end differ: one answers null when nobody chose anything,
 * the others tell what was chosen, and whether they were closed.
 */
function chosenIn({ success, data, error }: CommandResult): CommandResult {
  const action = NfcAction.READ;
  if (!success) return { success: false, data: { action }, error };
  const isClosed = getField(data, 'dismissed', 'flag') || getValue(data, 'selectedIndex') === null;
  if (isClosed || getValue(data, CHOICE) === null) return cancelled('Fallback cancelled', action);
  const option = getField(data, 'selectedOption', 'object');
  return { ...done({ action, via: 'fallback-actions' }), value: option ? option.value : data };
}

export class NfcActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.NFC;
  protected override readonly verbTable = () => import('./nfcVerbs');

  private readonly read: CommandHandler = async (data, run) => {
    const options = recordIn(data, 'options');
    const status = await refreshNfcStatus();
    const steps = listIn(options, 'fallback') ?? [];
    if (status !== 'ready' && steps.length > 0) {
      return chosenIn(await run.actions.executeMultiple(nameLast(steps), { context: run.context }));
    }
    if (status !== 'ready' && isSet(options, 'fallback')) return this.scan(options, status, run);
    const { content, ...wishes } = readWishes(options);
    return this.withReader(run, NFC.NFC_READ_FAILED, 'NFC read cancelled', async () => {
      const { tag, text, decoded } = await readTag(readTexts(options, run), wishes, this.services.orvikCodeService);
      return answer(text, decoded, content, { tag });
    });
  };

  /** The same code, printed beside the tag. */
  private async scan(
    options: CommandData | undefined,
    status: 'disabled' | 'unsupported',
    run: CommandRun,
  ): Promise<CommandResult> {
    const action = NfcAction.READ;
    const {
      barcode,
      cancelled: isClosed,
      error,
    } = await showScanner({
      barcodeTypes: [BarcodeType.QRCODE],
      // Whoever could hold the phone to the tag is told why not.
      ...(status === 'disabled'
        ? { description: translate('scan.nfcOff') }
        : lentWords({ description: textIn(options, 'description') }, run)),
    });
    if (isClosed) return cancelled('Scan cancelled', action);
    if (!barcode) {
      log.warn('The scan in place of a tag failed', {}, error);
      return nfcError(NFC.NFC_READ_FAILED, { action });
    }
    const { content, ...wishes } = readWishes(options);
    const { value } = barcode;
    try {
      const decoded = wishes.decode && barcode.decoded ? barcode.decoded : undefined;
      const known = decoded && (!wishes.isContentRequired || decoded.payload.data) ? decoded : undefined;
      const read = known ?? (await decodeText(value, wishes, this.services.orvikCodeService));
      return answer(value, read, content, { scanned: value });
    } catch (cause) {
      return this.explain(cause, NFC.NFC_READ_FAILED, action);
    }
  }

  private readonly write: CommandHandler = async (data, run) => {
    const value = memberIn(data, 'value');
    const options = recordIn(data, 'options');
    if (!isFilled(value)) return failed(ACTION.ACTION_VALIDATION_ERROR, 'Value is required for write');
    const text = textToWrite(data);
    const recordType = textIn(options, 'type') ?? (isUrl(text) ? 'uri' : 'text');
    const record = recordType === 'uri' ? linkRecord(text) : textRecord(text);
    return this.withReader(run, NFC.NFC_WRITE_FAILED, 'NFC write cancelled', async () => {
      const put = () => nfc.withTag((tag) => tag.write([record]));
      await withNfcSheet(readTexts(options, run), NFC.NFC_WRITE_FAILED, put);
      await delay(TICK_SEEN_MS);
      return done({ action: NfcAction.WRITE, written: true, value: text, recordType });
    });
  };

  private readonly guard =
    (change: (tag: RawTag, password: string) => Promise<PlainObject>, cancellation: string): CommandHandler =>
    async (data, run) => {
      const password = memberIn(data, 'password');
      const options = recordIn(data, 'options');
      if (!isFilled(password)) return failed(ACTION.ACTION_VALIDATION_ERROR, 'Password is required');
      const text = textIn(data, 'password') ?? String(password);
      return this.withReader(run, NFC.NFC_PASSWORD_FAILED, cancellation, async () => {
        const work = () => nfc.withRawTag((tag) => change(tag, text));
        const outcome = await withNfcSheet(readTexts(options, run), NFC.NFC_PASSWORD_FAILED, work);
        return done({ action: run.command.action, ...outcome });
      });
    };

  readonly handlers = {
    [NfcAction.READ]: verb(this.read),
    [NfcAction.WRITE]: verb(this.write, (data) => askForTag('write', { text: quotable(textToWrite(data)) })),
    [NfcAction.SETPASSWORD]: verb(this.guard(setPassword, 'Set password cancelled'), async (_data, run) =>
      askForTag('lock', { brand: await this.nameAsker(run) }),
    ),
    [NfcAction.REMOVEPASSWORD]: verb(this.guard(removePassword, 'Remove password cancelled'), () =>
      askForTag('unlock'),
    ),
  };

  /** Nothing opens on a phone that can't read tags now; where the person can switch that on, they are led there. */
  private async withReader(
    { command: { action } }: CommandRun,
    failure: NfcCode,
    cancellation: string,
    work: () => Promise<CommandResult>,
  ): Promise<CommandResult> {
    const status = await refreshNfcStatus();
    if (status === 'unsupported') return nfcError(NFC.NFC_NOT_SUPPORTED, { action });
    if (status === 'disabled') {
      await askToSwitchOn();
      return cancelled('NFC disabled', action);
    }
    try {
      return await work();
    } catch (cause) {
      // The sheet has said what went wrong.
      return cause instanceof NfcCancelled
        ? cancelled(cancellation, action)
        : this.explain(cause, failure, action, true);
    }
  }

  private explain(cause: unknown, failure: NfcCode, action: string, isTold = false): CommandResult {
    log.warn('A tag could not be used', { action }, cause);
    const isOurs = cause instanceof AppError;
    const reason = isOurs ? cause.details.reason : undefined;
    return nfcError(isOurs ? cause.code : failure, { action, ...(reason !== undefined && { reason }) }, isTold);
  }
}

async function askToSwitchOn(): Promise<void> {
  const choice = await showSystemDialog({
    message: translate('err.nfc_not_enabled'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('permissions.openSettings') },
    ],
  });
  if (choice === 1) await openNfcSettings().catch((cause: unknown) => log.warn('No settings to open', {}, cause));
}
