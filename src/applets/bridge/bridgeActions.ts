/** The requests of a page that the bridge answers by itself. */
import { EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getField, type PlainObject } from '@/core/util/objects';
import { refreshNfcStatus } from '@/settings/capabilities/nfcStatus';
import { addItems, configItems, openBag, removeItems, updateItems } from '../bag/bagActions';
import { buildAppletConstants } from '../constants/appletConstants';
import {
  describeDate,
  describeTime,
  readBag,
  readCard,
  readCardMaster,
  readPersonContext,
  readShift,
  readSpot,
} from './contextActions';
import { deleteData, readData, saveData } from './dataActions';
import type { PageScope } from './pageScope';
import { AppletBridgeAction, AppletEvents } from './protocol';

const EMITTER = 'AppBridge';

type Answer = (params: PlainObject, scope: PageScope) => unknown;

/** The bag follows by itself as soon as it is read. */
const begin: Answer = (_params, scope) => {
  const { context, hasBag, widgetData } = scope;
  if (context && hasBag) {
    const { cardId } = context;
    const source = EventSource.BRIDGE;
    readBag(scope).then(
      (bag) => bag && scope.tell(AppletEvents.BAG_CHANGED, { cardId, bag, source }),
      () => undefined,
    );
  }
  return widgetData;
};

const readConstants: Answer = async (_params, { services, widgetKey, appletKey, widgetParam, layout }) => {
  const personId = services.personService.getPersonId();
  return {
    constants: buildAppletConstants({
      widgetKey,
      appletKey,
      widgetParam,
      personId,
      layout,
      nfc: await refreshNfcStatus(),
    }),
  };
};

const closeWindow: Answer = ({ result }, scope) => {
  scope.close();
  const news = { sourceWidgetId: scope.widgetId, result, source: EventSource.BRIDGE };
  scope.services.eventEmitter.emit(Events.WIDGET_CLOSED, news, EMITTER);
};

const resizeWindow: Answer = (params, { services, widgetId }) => {
  const height = getField(params, 'height', 'number');
  if (!height || !(height > 0)) return;
  const news = { sourceWidgetId: widgetId, height, source: EventSource.BRIDGE };
  services.eventEmitter.emit(Events.WIDGET_RESIZE, news, EMITTER);
};

const interest =
  (type: string): Answer =>
  async (_params, scope) => ({ [type]: await readPersonContext(type, scope) });

export const BRIDGE_ANSWERS: Readonly<Record<AppletBridgeAction, Answer>> = {
  [AppletBridgeAction.INIT]: begin,
  [AppletBridgeAction.CONSTANTS]: readConstants,
  [AppletBridgeAction.WIDGET_DATA]: readData,
  [AppletBridgeAction.DATA_SAVE]: saveData,
  [AppletBridgeAction.DATA_DELETE]: deleteData,
  [AppletBridgeAction.BADGE_UPDATE]: ({ badge }, scope) => scope.showBadge(badge),
  [AppletBridgeAction.WINDOW_CLOSE]: closeWindow,
  [AppletBridgeAction.WINDOW_RESIZE]: resizeWindow,
  [AppletBridgeAction.WINDOW_RELOAD]: (_params, { view }) => view?.reload(),
  [AppletBridgeAction.CONTEXT_CARD]: async (_params, scope) => ({ card: await readCard(scope) }),
  [AppletBridgeAction.CONTEXT_CARDMASTER]: async (_params, scope) => ({ cardMaster: await readCardMaster(scope) }),
  [AppletBridgeAction.CONTEXT_TIME]: () => ({ time: describeTime() }),
  [AppletBridgeAction.CONTEXT_DATE]: () => ({ date: describeDate() }),
  [AppletBridgeAction.CONTEXT_SPOT]: (_params, scope) => ({ spot: readSpot(scope) }),
  [AppletBridgeAction.CONTEXT_SHIFT]: (_params, scope) => ({ shift: readShift(scope) }),
  [AppletBridgeAction.CONTEXT_BAG]: async (_params, scope) => ({ bag: await readBag(scope) }),
  [AppletBridgeAction.CONTEXT_CATEGORY]: interest('category'),
  [AppletBridgeAction.CONTEXT_MERCHANT]: interest('merchant'),
  [AppletBridgeAction.CONTEXT_BRAND]: interest('brand'),
  [AppletBridgeAction.CONTEXT_GENERAL]: interest('general'),
  [AppletBridgeAction.CONTEXT]: async ({ contextType }, scope) => ({
    context: await readPersonContext(contextType, scope),
  }),
  [AppletBridgeAction.BAG_CONFIG_ITEMS]: configItems,
  [AppletBridgeAction.BAG_ADD_ITEMS]: addItems,
  [AppletBridgeAction.BAG_UPDATE_ITEMS]: updateItems,
  [AppletBridgeAction.BAG_REMOVE_ITEMS]: removeItems,
  [AppletBridgeAction.BAG_OPEN]: openBag,
};

export const isBridgeAction = (name: string): name is AppletBridgeAction => Object.hasOwn(BRIDGE_ANSWERS, name);
