/** Runs actions that the brand has put together, one after the other, for this card. */
import { detachCard, detachCardMaster } from '@/actions/detach';
import type { ActionRunner } from '@/actions/types';
import { showUIActions } from '@/actions/uiActions';
import { Events } from '@/core/events/catalogue';
import { isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Spot } from '@/location/spots/types';
import { BaseWidget } from '../baseWidget';
import type { WidgetServices } from '../services';

export interface ActionWidgetServices extends WidgetServices {
  actionService: ActionRunner;
}

/** A list, one action, or the parameters themselves are one. */
function actionsOf(param: PlainObject): PlainObject[] {
  const { actions, object, action } = param;
  const listed = objectsIn(actions);
  if (listed.length > 0) return listed;
  if (typeof object === 'string') return [param];
  return isObject(action) ? [action] : [];
}

export class ActionWidget extends BaseWidget<ActionWidgetServices> {
  /** As written: the actions fill their own placeholders, the later ones from the answers of the earlier. */
  private readonly actions = actionsOf(this.definition.param);

  override async qualify(): Promise<boolean> {
    return this.actions.length > 0 && super.qualify();
  }

  protected async open(): Promise<void> {
    const { actionService, eventEmitter } = this.services;
    const { card, cardMaster } = this.context;
    const steps = this.actions.map((action) => ({
      ...action,
      context: { ...(isObject(action.context) && action.context), widgetKey: this.key },
    }));
    const spot = this.spot;
    const context = { card: detachCard(card), cardMaster: detachCardMaster(cardMaster), ...(spot && { spot }) };
    const { uiActions } = await actionService.executeMultiple(steps, { stopOnError: true, context });
    showUIActions(uiActions, eventEmitter, 'ActionWidget');
    const { id: widgetId, kind: widgetKind, cardId, actions } = this;
    this.emit(Events.ACTION_EXECUTED, { widgetId, widgetKind, cardId, actions });
    this.onDone();
  }

  private get spot(): Spot | undefined {
    const { spot, shift } = this.context;
    const { checkIn, clockIn } = this.definition.requires;
    if (clockIn && !checkIn) return shift;
    return checkIn && !clockIn ? spot : (spot ?? shift);
  }
}
