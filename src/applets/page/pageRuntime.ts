/** A bridge for a page that no widget on screen stands for: one that an action or a link has opened. */
import type { Asker } from '@/actions/asker';
import { getPartyServices } from '@/core/services';
import { isObject, type PlainObject } from '@/core/util/objects';
import type { BagService } from '@/shared/bag/bagService';
import { buildAppletContext } from '../appletContext';
import { AppBridge } from '../bridge/appBridge';
import { getAppBridge, registerAppBridge, unregisterAppBridge } from '../bridge/registry';

interface PageOwner {
  readonly widgetId: string;
  readonly cardId?: string;
  /** Who has named the page. */
  readonly asker?: Asker;
  readonly widgetKey: string;
  readonly widgetParam?: PlainObject;
  /** In place of the bags of its card. */
  readonly bags?: BagService;
}

/** Resolves with the function that ends it; a widget's own bridge is left alone. */
export async function ensurePageRuntime({
  widgetId,
  cardId,
  asker,
  widgetKey,
  widgetParam = {},
  bags,
}: PageOwner): Promise<() => void> {
  if (getAppBridge(widgetId) || !cardId) return () => undefined;
  const services = getPartyServices();
  if (!services.personService.getPersonId()) throw new Error('Bottom modal requires authenticated person');
  const context = await buildAppletContext(cardId);
  if (!context) throw new Error('A page was opened for a card that is not here');
  const bridge = new AppBridge(widgetId, bags ? { ...services, bagService: bags } : services);
  bridge.setContext(context);
  bridge.setWidget({ key: widgetKey, param: widgetParam });
  bridge.configure({ hasBag: isObject(widgetParam.bag), asker });
  registerAppBridge(bridge);
  return () => {
    bridge.close();
    unregisterAppBridge(bridge);
  };
}
