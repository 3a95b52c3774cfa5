/** What people see when something could not be shared, and what they can do then. */
import { isRetryableError } from '@/core/errors/actionErrors';
import { toAppError } from '@/core/errors/appError';
import { ACTION, type ErrorCode, Service, SHARING } from '@/core/errors/codes';
import { errMessage } from '@/core/errors/userMessage';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import type { EntityType } from '@/data/records/person/sharing';
import { isVerdict } from '@/remote/verdict';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

type FollowUp = 'remind' | 'retry' | 'settings';

interface SharingErrorOptions {
  readonly context?: {
    readonly recipientName?: string;
    readonly recipient?: object;
    readonly sourceType?: EntityType;
    readonly sourceId?: string;
  };
  /** The same can be tried once more. */
  readonly allowRetry?: boolean;
}

interface Way {
  readonly followUp: FollowUp;
  readonly no: TranslationKey;
  readonly yes: TranslationKey;
}

const RETRY: Way = { followUp: 'retry', no: 'buttons.cancel', yes: 'buttons.retry' };

const WAYS: Readonly<Partial<Record<ErrorCode, Way>>> = {
  [Service.SHARE.SHARE_ALREADY_HAVE]: { followUp: 'remind', no: 'buttons.no', yes: 'buttons.yes' },
  [SHARING.SHARING_CONTACT_PERMISSION_DENIED]: {
    followUp: 'settings',
    no: 'buttons.cancel',
    yes: 'permissions.openSettings',
  },
  [SHARING.SHARING_SMS_FAILED]: RETRY,
  [SHARING.SHARING_NOTIFICATION_FAILED]: RETRY,
};

const EMITTER = 'SharingErrorHandler';

/** No answer has come, and it may have been sent all the same. To try once more sends it only once. */
const isUnsure = (cause: unknown): boolean => !isVerdict(cause) && isRetryableError(cause);

function publish(followUp: FollowUp, code: ErrorCode, context: SharingErrorOptions['context'] = {}): void {
  const { recipient, sourceType, sourceId } = context;
  if (followUp === 'remind') {
    globalEventEmitter.emit(Events.SHARING_REMINDER_REQUESTED, { recipient, sourceType, sourceId }, EMITTER);
  } else if (followUp === 'settings') {
    globalEventEmitter.emit(Events.SETTINGS_OPEN_REQUESTED, { section: 'contacts' }, EMITTER);
  } else globalEventEmitter.emit(Events.SHARING_RETRY_REQUESTED, { error: code, context }, EMITTER);
}

export const SharingErrorHandler = {
  /** Says it, and answers what the person wants to do about it, if anything. */
  async handleError(error: unknown, { context, allowRetry = false }: SharingErrorOptions = {}) {
    const cause = toAppError(error);
    const { code } = cause;
    // They have said no themselves.
    if (code === ACTION.ACTION_CANCELLED) return undefined;
    const name = context?.recipientName || translate('sharing.fallbackRecipient');
    const isHeld = code === Service.SHARE.SHARE_ALREADY_HAVE;
    const isOpen = isUnsure(cause);
    const way = isOpen ? allowRetry && RETRY : WAYS[code];
    const title = translate(isOpen ? 'sharing.unsureIfSent' : 'sharing.notSent');
    const choice = await showSystemDialog({
      title: isHeld ? translate('sharing.notAcceptedYet', { name }) : title,
      message: isHeld ? translate('sharing.sendReminder') : errMessage(code),
      buttons: way ? [{ title: translate(way.no), style: 'cancel' }, { title: translate(way.yes) }] : undefined,
    });
    if (!way || choice !== 1) return undefined;
    publish(way.followUp, code, context);
    return way.followUp;
  },
};
