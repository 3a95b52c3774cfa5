/** What an action wants the person to see, and the one way by which whoever started it shows that. */
import { ACTION, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getValue } from '@/core/util/objects';
import { toCard } from './routes';
import { type ActionResult, type CommandResult, type UIAction, UIActionType } from './types';

const log = logger('UIActions');

type Priority = UIAction['priority'];

/** One button, to have read it. */
export const tell = (title: string, message: string, priority: Priority = 'normal'): UIAction => ({
  type: UIActionType.DIALOG,
  payload: { title, message, buttons: [{ text: translate('buttons.ok'), style: 'default' }] },
  priority,
});

export const leadToCard = (cardId: string, priority: Priority = 'normal'): UIAction => ({
  type: UIActionType.NAVIGATE,
  payload: { ...toCard(cardId) },
  priority,
});

const EVENTS: Readonly<Partial<Record<UIActionType, string>>> = {
  [UIActionType.NAVIGATE]: Events.NAVIGATION_REQUESTED,
  [UIActionType.DIALOG]: Events.UI_DIALOG_SHOW,
  [UIActionType.MODAL]: Events.UI_MODAL_SHOW,
  [UIActionType.LOADING]: Events.UI_LOADING_SHOW,
};

export function showUIActions(uiActions: readonly UIAction[], eventEmitter: EventBus, starter: string): void {
  for (const { type, payload } of uiActions) {
    const event = EVENTS[type];
    const isOver = type === UIActionType.LOADING && payload.visible === false;
    if (isOver) eventEmitter.emit(Events.UI_LOADING_HIDE, {}, starter);
    else if (event) eventEmitter.emit(event, payload, starter);
    else log.warn(`Unsupported UI action type: ${type}`, { starter });
  }
}

const GIVEN_UP: ReadonlySet<string> = new Set(['CANCELLED', ACTION.ACTION_CANCELLED, Service.PAYMENT.PAYMENT_CANCELED]);

/** The person knows why it came to nothing: the sheet in which it failed has said so, or they closed it themselves. */
export const isFailureKnown = ({ data, error, uiActions }: ActionResult): boolean =>
  uiActions.length > 0 ||
  !error ||
  error.isTold === true ||
  GIVEN_UP.has(error.code) ||
  getValue(data, 'dismissed') === true;

export const withUIActions = (result: CommandResult): ActionResult => ({
  ...result,
  uiActions: result.uiActions ?? [],
});
