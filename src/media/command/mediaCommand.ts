/** "media": lends the phone's scanner, camera, photos and calendar to codes, links and pages, and shows codes. */
import { isAnybodys, isOnPage } from '@/actions/asker';
import { BaseActionCommand, type CommandRun } from '@/actions/command/baseCommand';
import { type Question, quotable, quote } from '@/actions/command/consent';
import {
  asRead,
  asWritten,
  type CommandData,
  flagIn,
  memberIn,
  namesIn,
  numberIn,
  recordIn,
  recordsIn,
  sealed,
  textIn,
} from '@/actions/command/data';
import { lentWords } from '@/actions/command/displayText';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { type CommandHandler, refuseUnwanted, type Verb, verb, verbOn } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject, MediaAction } from '@/actions/vocabulary';
import { resolveBarcodeType } from '@/core/barcodes/barcodeTypes';
import { addCalendarEvent, getCalendarEvent, removeCalendarEvent } from '@/core/device/calendarEvents';
import { messageOr } from '@/core/errors/caught';
import { Events } from '@/core/events/catalogue';
import { listTexts, translate } from '@/core/i18n/translate';
import { PermissionFeature } from '@/core/permissions/vocabulary';
import { formatDateTime } from '@/core/time/formatDateTime';
import { readTime } from '@/core/time/readTime';
import { isObject, type PlainObject } from '@/core/util/objects';
import { spokenBy } from '@/core/util/text';
import { showBarcodeModal } from '@/scanning/barcodeSheet';
import { readBarcodeTypes } from '@/scanning/codes';
import type { OrvikCodeService } from '@/scanning/ownCodeService';
import { buildOpenCode } from '@/scanning/ownCodes';
import { showScanner } from '@/scanning/showScanner';
import { showSuccessToast } from '@/shared/ui/overlays/toasts';
import { brandOfEvent, countEvents, noteEvent } from './calendarNotes';
import { choosePhotos, type PhotoWishes, takeOnePhoto } from './photos';

interface Services extends CommandServices {
  readonly permissionRepository: { requestPermission(feature: PermissionFeature): Promise<boolean> };
  readonly orvikCodeService: Pick<OrvikCodeService, 'handle'>;
}

const OWN_FAILURE = { category: 'system', severity: 'medium', retryable: false } as const;
const fail = (code: string, message: string, data?: PlainObject): CommandResult =>
  failed(code, message, data, OWN_FAILURE);

/** Anybody can write a code that opens the scanner: it may name events for a page to hear, none that the app acts on. */
const OWN_EVENTS: ReadonlySet<string> = new Set(Object.values(Events));

const TTL_SECONDS = 30;
/** Between the code's drawing and the reader's look at it. */
const GRACE_SECONDS = 3;

const withValue = (data: PlainObject): CommandResult => ({ ...done(data), value: data });

/** A title whose placeholder nothing has filled is none. */
const readable = (text: string | undefined) => (text?.includes('{{') ? undefined : text);

const wishIn = <Wish extends string>(data: CommandData, name: string, wishes: readonly Wish[]): Wish | undefined =>
  wishes.find((wish) => wish === textIn(data, name));

const readWishes = (data: CommandData): PhotoWishes => ({
  quality: numberIn(data, 'quality'),
  maxWidth: numberIn(data, 'maxWidth'),
  maxHeight: numberIn(data, 'maxHeight'),
  camera: wishIn(data, 'cameraType', ['front', 'back']),
  includeBase64: flagIn(data, 'includeBase64') ?? false,
  mediaType: wishIn(data, 'mediaType', ['video', 'mixed']),
  saveToPhotos: flagIn(data, 'saveToPhotos') ?? false,
});

/** So many events a brand's page adds by itself. */
const MOST_UNASKED = 10;

/** What the calendar counts with. */
const EVENT = {
  allDay: flagIn,
  alarms: (event: CommandData, name: string) =>
    recordsIn(event, name).map((alarm) =>
      asRead(alarm, { relativeOffset: numberIn, date: (_alarm, date) => numberIn(alarm, date) ?? textIn(alarm, date) }),
    ),
  recurrenceRule: (event: CommandData, name: string) => {
    const rule = recordIn(event, name);
    return rule && asRead(rule, { interval: numberIn, occurrence: numberIn });
  },
};

const askForEvent = (data: CommandData): Question => {
  const details = recordIn(data, 'details');
  const start = readTime(memberIn(details, 'startDate'));
  const pattern = flagIn(details, 'allDay') ? 'lyx' : 'LYX';
  const place = textIn(details, 'location');
  return {
    title: translate('actions.questions.calendar', { title: quotable(textIn(data, 'title') ?? '') }),
    message: listTexts(!Number.isNaN(start) && formatDateTime(start).format(pattern), place && quote(place)),
  };
};

/** Answers a failure of its own for what goes wrong. */
const guarded =
  (code: string, message: string, work: CommandHandler): CommandHandler =>
  async (data, run) => {
    try {
      return await work(data, run);
    } catch (cause) {
      return fail(code, messageOr(cause, message));
    }
  };
const orFail = (...given: Parameters<typeof guarded>): Verb => verb(guarded(...given));
const onOwnEvent = (...given: Parameters<typeof guarded>): Verb => verbOn(brandOfEvent, guarded(...given));

export class MediaActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.MEDIA;
  protected override readonly verbTable = () => import('./mediaVerbs');

  readonly handlers = {
    [MediaAction.SCAN]: verb((data, run) => this.scan(data, run)),
    [MediaAction.BARCODE]: orFail('BARCODE_FAILED', 'Barcode generation failed', showCode),
    [MediaAction.ADDCALENDAR]: verb(
      guarded('CALENDAR_ADD_FAILED', 'Calendar add failed', (data, run) => this.addToCalendar(data, run)),
      askForEvent,
    ),
    [MediaAction.GETCALENDAR]: onOwnEvent('CALENDAR_GET_FAILED', 'Calendar get failed', async (data) => {
      const event = await getCalendarEvent(textIn(data, 'id') ?? '');
      return event ? withValue({ event }) : fail('FAILED', 'Calendar event not found');
    }),
    [MediaAction.REMOVECALENDAR]: onOwnEvent('CALENDAR_REMOVE_FAILED', 'Calendar remove failed', async (data) =>
      (await removeCalendarEvent(textIn(data, 'id') ?? ''))
        ? withValue({ removed: true })
        : fail('FAILED', 'Failed to remove calendar event'),
    ),
    [MediaAction.TAKEPHOTO]: orFail('PHOTO_FAILED', 'Photo capture failed', async (data) => {
      const photo = await takeOnePhoto(readWishes(data));
      return photo ? withValue({ assets: [photo] }) : fail('CANCELLED', 'Photo capture cancelled');
    }),
    [MediaAction.CHOOSEPHOTO]: orFail('PHOTO_FAILED', 'Photo selection failed', async (data) => {
      const assets = await choosePhotos(numberIn(data, 'selectionLimit') ?? 1, readWishes(data));
      return assets.length > 0 ? withValue({ assets }) : fail('CANCELLED', 'Photo selection cancelled');
    }),
  };

  protected override fail(action: string, cause: unknown): CommandResult {
    return fail('EXECUTION_ERROR', messageOr(cause, 'Unknown error'), { action });
  }

  private async scan(data: CommandData, run: CommandRun): Promise<CommandResult> {
    const [description, merchantId] = [textIn(data, 'description'), textIn(data, 'merchantId')];
    const [barcodeTypes, product] = [memberIn(data, 'barcodeTypes'), memberIn(data, 'product')];
    const [decode, overlay] = [flagIn(data, 'decode') ?? true, flagIn(data, 'overlay') ?? false];
    const tell = (name: string) => {
      const event = textIn(data, name);
      if (event && !OWN_EVENTS.has(event)) this.publish(event, { overlay, merchantId, product });
    };
    const scanConfig = { barcodeTypes, description, decode, product, merchantId, overlay };
    tell('onOpenEventId');
    try {
      const known = readBarcodeTypes(namesIn(data, 'barcodeTypes'));
      const { barcode, error } = await showScanner({ barcodeTypes: known, ...lentWords({ description }, run) });
      if (error) throw error;
      if (!barcode) return { ...done({ cancelled: true, scanConfig }), value: null };
      const { value, type, decoded } = barcode;
      if (decode && decoded) {
        const spot = asWritten(recordIn(data, 'spot'));
        const asker = run.command.context?.asker;
        await this.services.orvikCodeService.handle(value, {
          decoded,
          asker,
          way: 'scan',
          ...(spot && { spotContext: spot }),
        });
      }
      return { ...done({ barcode: value, barcodeType: type, number: value, decoded, scanConfig }), value };
    } finally {
      tell('onCloseEventId');
    }
  }

  private async addToCalendar(data: CommandData, run: CommandRun): Promise<CommandResult> {
    if (!(await this.services.permissionRepository.requestPermission(PermissionFeature.CALENDAR))) {
      return fail('NO_PERMISSION', 'Calendar permission not granted');
    }
    // A page could fill it with hundreds at once, and they stay when the page and its card are gone.
    const { asker } = run.command.context ?? {};
    const isMuch = isOnPage(asker) && countEvents(asker?.page ?? '') >= MOST_UNASKED;
    if (isMuch && !(await run.agree(askForEvent(data)))) return refuseUnwanted(MediaAction.ADDCALENDAR);
    // Which calendar it goes to is the person's choice, not a page's.
    const { calendarId: _ignored, ...details } = asRead(recordIn(data, 'details') ?? sealed({}), EVENT);
    const { startDate, endDate, allDay, timeZone, location } = details;
    const title = textIn(data, 'title') ?? '';
    // A poster is for one evening, and nobody has agreed to more than they were asked. An alarm rings when the brand's
    // page is long closed.
    const event = await (isAnybodys(asker)
      ? addCalendarEvent(title, { startDate, endDate, allDay, timeZone, location })
      : addCalendarEvent(spokenBy(run.speaker, title), details));
    if (!event) return fail('FAILED', 'Failed to add calendar event');
    noteEvent(event.id, run);
    void showSuccessToast(translate('reminders.calendar.added'));
    return withValue({ event });
  }
}

const CODE_TEXTS = ['title', 'description', 'actionId', 'host', 'barcodeType'] as const;

async function showCode(data: CommandData, run: CommandRun): Promise<CommandResult> {
  const [title, description, actionId, host, barcodeType = 'QRCODE'] = CODE_TEXTS.map((name) => textIn(data, name));
  const encode = flagIn(data, 'encode') ?? true;
  const ttl = asWritten(data).ttl === undefined ? TTL_SECONDS : (numberIn(data, 'ttl') ?? 0);
  const endTime = ttl > 0 ? new Date(Date.now() + (ttl + GRACE_SECONDS) * 1000) : undefined;
  const payload = recordIn(data, 'payload');
  const content = payload
    ? { ...payload, ...(endTime && { endTime }) }
    : (textIn(data, 'payload') ?? memberIn(data, 'payload'));
  const isLink = encode && isObject(content);
  const barcode = isLink
    ? buildOpenCode(
        actionId || 'show',
        { object: ActionObject.MEDIA, action: MediaAction.BARCODE, data: content, endTime },
        host,
      )
    : content;
  await showBarcodeModal({
    ...lentWords({ title: readable(title), description: readable(description) }, run),
    // What fits into no code of that kind is shown as it is.
    speaker: run.speaker,
    barcode: typeof barcode === 'string' ? barcode : JSON.stringify(barcode ?? ''),
    barcodeType: resolveBarcodeType(barcodeType),
  });
  return withValue({ barcode, content, barcodeType, title, description, ttl, encode, actionId, host });
}
