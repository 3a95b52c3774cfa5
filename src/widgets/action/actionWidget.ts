/** Runs actions that the brand has put together, one after the other, for this card. */
import { detachCard, detachCardMaster } from '@/actions/detach';
import type { ActionRunner } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { ActionObject, LocationAction } from '@/actions/vocabulary';
import { Events } from '@/core/events/catalogue';
import { isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Spot } from '@/location/spots/types';
import type { WidgetServices } from '../services';
import { LedWidget } from './ledWidget';

export interface ActionWidgetServices extends WidgetServices {
  actionService: ActionRunner;
}

interface Services extends ActionWidgetServices {
  widgetDataRepository: {
    findByKeyAndCardId(key: string, cardId: string): Promise<{ readonly data?: unknown } | null>;
  };
}

const CHECK_INS: readonly unknown[] = [LocationAction.CHECKIN, LocationAction.SETSPOT];
const isCheckIn = ({ object, action }: PlainObject): boolean =>
  object === ActionObject.LOCATION && CHECK_INS.includes(action);

/** A list, one action, or the parameters themselves are one. */
function actionsOf(param: PlainObject): PlainObject[] {
  const { actions, object, action } = param;
  const listed = objectsIn(actions);
  if (listed.length > 0) return listed;
  if (typeof object === 'string') return [param];
  return isObject(action) ? [action] : [];
}

export class ActionWidget extends LedWidget<Services> {
  /** What the brand, or one of the actions, has last stored for the widget on this card. */
  data: unknown;
  /** As written: the actions fill their own placeholders, the later ones from the answers of the earlier. */
  private readonly actions = actionsOf(this.definition.param);

  override async initialize(): Promise<void> {
    await super.initialize();
    this.followData(() => this.onDataChanged());
  }

  async onDataChanged(): Promise<void> {
    const record = await this.services.widgetDataRepository.findByKeyAndCardId(this.key, this.cardId);
    if (record?.data === undefined || record.data === null || this.isDestroyed) return;
    this.data = record.data;
    await this.update({});
  }

  /** Once it has its place: before that, whoever looks anew would build it again, and again be told to look. */
  override async activate(): Promise<void> {
    await super.activate();
    const { id: widgetId, kind, key, cardId } = this;
    if (!this.actions.some(isCheckIn)) return;
    this.emit(Events.WIDGET_CHECKIN, { widgetId, kind, key, cardId, refreshSpot: true });
  }

  override async qualify(): Promise<boolean> {
    return this.actions.length > 0 && super.qualify();
  }

  protected async open(): Promise<void> {
    if (!(await this.isWanted(actionsOf(this.ownParam)))) return this.onDone();
    const { actionService, eventEmitter } = this.services;
    const { card, cardMaster } = this.context;
    const steps = this.inName(actionsOf(this.ownParam));
    const spot = this.spot;
    const context = { card: detachCard(card), cardMaster: detachCardMaster(cardMaster), ...(spot && { spot }) };
    const { uiActions } = await actionService.executeMultiple(steps, { stopOnError: true, context });
    showUIActions(uiActions, eventEmitter, 'ActionWidget');
    const { id: widgetId, kind: widgetKind, cardId } = this;
    this.emit(Events.ACTION_EXECUTED, { widgetId, widgetKind, cardId, actions: this.actions });
    this.onDone();
  }

  private get spot(): Spot | undefined {
    const { spot, shift } = this.context;
    const { checkIn, clockIn } = this.definition.requires;
    if (clockIn && !checkIn) return shift;
    return checkIn && !clockIn ? spot : (spot ?? shift);
  }
}
