/** "interact": speaks to the person, now or later. */

import { Events } from '@/core/events/catalogue';
import { readTime } from '@/core/time/readTime';
import { isObject, type PlainObject } from '@/core/util/objects';
import { spokenBy, toDisplayString } from '@/core/util/text';
import type { Card } from '@/data/records/cards/card';
import { mayOpenFor } from '@/data/repositories/brandHosts';
import { readAddress } from '@/platform/address';
import { SoundName } from '@/shared/ui/sounds/catalogue';
import { isAnybodys, isOutsider, placedBy } from '../../asker';
import { BaseActionCommand, type CommandRun } from '../../command/baseCommand';
import { speakerNameOf } from '../../command/consent';
import {
  asRead,
  asWritten,
  type CommandData,
  flagIn,
  listIn,
  memberIn,
  numberIn,
  recordIn,
  recordsIn,
  textIn,
} from '../../command/data';
import { shownTextIn } from '../../command/displayText';
import { done, failed } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { type CommandHandler, cardOf, verb, verbOn } from '../../command/verb';
import { ActionObject, InteractAction } from '../../vocabulary';
import { type WidgetDataStore, WidgetReminders, widgetReminderId } from './widgetReminders';

interface Services extends CommandServices {
  widgetDataRepository: WidgetDataStore;
}

/** At a till they say that somebody has paid. */
const OF_PAYING: ReadonlyArray<string | undefined> = [
  SoundName.CASH,
  SoundName.CASHIER,
  SoundName.COMPLETED,
  SoundName.SUCCESS,
  SoundName.SUCCESS_BELL,
];

const OWN_FAILURE = { category: 'business' } as const;

const readText = (action: string, data: CommandData, field: string): string =>
  shownTextIn(`interact.${action}`, data, field);

/** A button's action runs when it is pressed, on the card that the dialog was shown for. */
const placeAction = (action: unknown, { command, fill }: CommandRun): unknown =>
  isObject(action) ? fill(placedBy(command.context, action)) : action;

function placeButton(button: CommandData, run: CommandRun): PlainObject {
  const [actions, action] = [listIn(button, 'actions'), recordIn(button, 'action')];
  return {
    ...button,
    ...(actions && { actions: actions.map((step) => placeAction(step, run)) }),
    ...(action && { action: placeAction(action, run) }),
  };
}

/** Milliseconds since the epoch; a delay wins over a date. */
function fireTimeOf(data: CommandData): number {
  const after = numberIn(data, 'after');
  return after === undefined ? readTime(memberIn(data, 'date')) : Date.now() + after;
}

const isForLater = (data: CommandData): boolean => fireTimeOf(data) > Date.now();

/** The card with whose data a reminder is to be kept. A page's always are: they are counted there, and go with it. */
const keepingCard: typeof cardOf = (data, run) => {
  const isKept = flagIn(data, 'persist') || (isOutsider(run.command.context?.asker) && isForLater(data));
  return isKept ? cardOf(data, run) : undefined;
};

export class InteractActionCommand extends BaseActionCommand<Services> {
  readonly object = ActionObject.INTERACT;
  protected override readonly verbTable = () => import('./interactVerbs');
  private readonly reminders = new WidgetReminders(() => this.services.widgetDataRepository);

  // --- now

  private readonly showLoading: CommandHandler = (data, run) => {
    const { page } = run.command.context?.asker ?? {};
    this.publish(Events.UI_LOADING_SHOW, { message: textIn(data, 'message'), page }, run);
    return done({ action: InteractAction.SHOWLOADING });
  };

  private readonly hideLoading: CommandHandler = (_data, { command }) => {
    this.publish(Events.UI_LOADING_HIDE, { page: command.context?.asker?.page });
    return done({ action: InteractAction.HIDELOADING });
  };

  private readonly showDialog: CommandHandler = async (data, run) => {
    const action = InteractAction.DIALOG;
    const { shown: texts } = run;
    const buttons = listIn(data, 'buttons') && recordsIn(data, 'buttons');
    const request = {
      title: memberIn(texts, 'title') && readText(action, texts, 'title'),
      message: readText(action, texts, 'message'),
      buttons: buttons?.map((button) => placeButton(button, run)),
      cancelable: flagIn(data, 'cancelable'),
      custom: flagIn(data, 'custom'),
    };
    const { buttonIndex, buttonText, dismissed } = await this.ask(Events.UI_DIALOG_SHOW, request, run);
    return { ...done({ action, buttonIndex, buttonText, dismissed }), value: buttonText ?? null };
  };

  private readonly showInput: CommandHandler = async (data, run) => {
    const buttons = recordsIn(data, 'buttons');
    const request = {
      modalType: 'input',
      title: textIn(data, 'title'),
      message: textIn(data, 'message'),
      placeholder: textIn(data, 'placeholder'),
      buttons: buttons.map((button) => ({ text: textIn(button, 'text') ?? '', style: textIn(button, 'style') })),
      properties: recordIn(data, 'properties'),
    };
    const { buttonIndex, buttonText, inputValue, dismissed } = await this.ask(Events.UI_MODAL_SHOW, request, run);
    const answer = { action: InteractAction.INPUTDIALOG, buttonIndex, buttonText, inputValue, dismissed };
    return { success: !dismissed, value: inputValue ?? null, data: answer };
  };

  /**
   * Its page speaks for the card that it lies over. Whoever can print a code could name any page: one that isn't the
   * brand's is shown, and learns nothing.
   */
  private readonly showApplet = async (data: CommandData, run: CommandRun, card?: Card) => {
    const { admit, command, context } = run;
    const action = InteractAction.BOTTOMMODAL;
    const applet = recordIn(data, 'applet');
    if (!applet) throw new Error('Applet config is required for bottom modal');
    if (!card) {
      const message = 'Bottom modal requires cardId in action context';
      return failed('MISSING_CARD_CONTEXT', message, { action }, OWN_FAILURE);
    }
    const address = readAddress(textIn(applet, 'uri') || textIn(applet, 'html') || '');
    const isOnSite = address && mayOpenFor(context.cardMaster, address);
    const isTrusted = (await admit('brandItself', card)) || isOnSite;
    const id = memberIn(applet, 'id') || command.context?.widgetKey || 'applet';
    // On its own site the brand speaks, also where a code has led there.
    const isBrands = isTrusted && isAnybodys(command.context?.asker);
    const speaking = isBrands ? { speaker: speakerNameOf(context.cardMaster) } : run;
    const request = {
      modalType: 'bottom',
      applet: { ...applet, id },
      options: recordIn(data, 'options'),
      theme: memberIn(data, 'theme'),
      widgetId: `bottommodal_${toDisplayString(id)}_${Date.now()}`,
      ...(isTrusted ? { cardId: card.id, asker: command.context?.asker } : { isAnybodys: true }),
      masterId: card.masterId,
    };
    const { data: result, dismissed } = await this.ask(Events.UI_MODAL_SHOW, request, speaking);
    return done({ action, result, dismissed });
  };

  private readonly showToast: CommandHandler = (data, run) => {
    const action = InteractAction.TOAST;
    const { type, ...toast } = asRead(data, { duration: numberIn });
    // At a till its sign says that somebody has paid.
    const sign = isAnybodys(run.command.context?.asker) ? undefined : type;
    const message = readText(action, run.shown, 'message');
    this.publish(Events.UI_TOAST_SHOW, { ...toast, type: sign, message }, run);
    return done({ action });
  };

  private readonly vibrate: CommandHandler = (data) => {
    this.publish(Events.UI_HAPTIC_FEEDBACK, { type: textIn(data, 'type') ?? 'selection' });
    return done({ action: InteractAction.VIBRATE });
  };

  private readonly playSound: CommandHandler = (data, { command }) => {
    const name = textIn(data, 'name');
    const isMeant = !isOutsider(command.context?.asker) || !OF_PAYING.includes(name);
    if (isMeant) this.publish(Events.UI_PLAY_SOUND, { sound: name });
    return done({ action: InteractAction.PLAYSOUND, soundName: name });
  };

  // --- later

  private readonly notify = async (data: CommandData, run: CommandRun, keeper?: Card) => {
    const { command, context } = run;
    const action = InteractAction.NOTIFY;
    const [image, widgetKey] = [memberIn(data, 'image'), textIn(data, 'widgetKey')];
    // Whoever reads it later would take commands in a text for the app's own.
    const given = recordIn(data, 'nav');
    const nav = given && { ...asWritten(given), asker: command.context?.asker };
    // By then nobody looks at the brand's page any more, and it comes as the app's own.
    const title = spokenBy(run.speaker, readText(action, run.shown, 'title'));
    const texts = { title, body: readText(action, run.shown, 'body'), image };
    const stableId = textIn(data, 'id');
    // What a page says outside the app takes the place of what it has said there before, and never of others' words.
    const ownId = isOutsider(command.context?.asker) ? command.context?.asker?.page : stableId;
    const id = ownId ? `interact_notify::${ownId}` : `interact_notify_${Date.now()}`;
    const { card } = context;
    const payload = { image, nav: nav ?? (card && { route: [{ card: { id: card.id } }] }) };
    if (!isForLater(data)) {
      const request = { notification: { ...texts, id }, payload, inApp: true };
      this.publish(Events.NOTIFICATION_DISPLAY_REQUESTED, request);
      return done({ action, scheduled: false });
    }

    const fireDate = fireTimeOf(data);
    const date = new Date(fireDate).toISOString();
    const schedule = (notificationId: string): void =>
      this.publish(Events.NOTIFICATION_SCHEDULE_REQUESTED, {
        notification: { ...texts, id: notificationId },
        payload,
        date,
      });
    const key = stableId || `notify_${Date.now()}`;
    const reminder = { key, widgetKey, ...texts, fireDate, nav };
    if (keeper && (await this.reminders.add(keeper.id, keeper.personId, reminder))) {
      schedule(widgetReminderId(keeper.id, key));
      return done({ action, scheduled: true, persisted: true, id: key, date });
    }
    // Under the one name that is left to it, each would take the place of the last, and the page think that all will come.
    if (keeper && isOutsider(command.context?.asker)) {
      return failed('TOO_MANY_REMINDERS', 'This card has no room for another reminder', { action }, OWN_FAILURE);
    }
    schedule(id);
    return done({ action, scheduled: true, persisted: false, date });
  };

  private readonly cancelNotification = async (data: CommandData, _run: CommandRun, card?: Card) => {
    const action = InteractAction.CANCELNOTIFY;
    const id = textIn(data, 'id');
    const cardId = card?.id;
    if (!id || !cardId) {
      const message = 'cancelnotify requires an id and a card context';
      return failed('MISSING_CANCEL_CONTEXT', message, { action }, OWN_FAILURE);
    }
    const removed = await this.reminders.remove(cardId, id);
    this.publish(Events.NOTIFICATION_CANCEL_REQUESTED, { id: widgetReminderId(cardId, id) });
    return done({ action, id, removed });
  };

  readonly handlers = {
    [InteractAction.SHOWLOADING]: verb(this.showLoading),
    [InteractAction.HIDELOADING]: verb(this.hideLoading),
    [InteractAction.DIALOG]: verb(this.showDialog),
    [InteractAction.INPUTDIALOG]: verb(this.showInput),
    [InteractAction.BOTTOMMODAL]: verbOn(cardOf, this.showApplet),
    [InteractAction.TOAST]: verb(this.showToast),
    [InteractAction.NOTIFY]: verbOn(keepingCard, this.notify),
    [InteractAction.CANCELNOTIFY]: verbOn(cardOf, this.cancelNotification),
    [InteractAction.VIBRATE]: verb(this.vibrate),
    [InteractAction.PLAYSOUND]: verb(this.playSound),
  };
}
