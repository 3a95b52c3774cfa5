/** Which of its card's bags a page works with, and the way to it. */
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { type BagService, DEFAULT_BAG } from '@/shared/bag/bagService';

export interface PageBag {
  readonly cardId: string;
  readonly bagName: string;
  /** The page buys for somebody without an account at the brand. */
  readonly guest?: boolean;
}

export const bagNameOf = (widgetParam: PlainObject): string => getText(widgetParam, 'bag.name') || DEFAULT_BAG;

/** The bag as pages get it. */
export async function readPageBag(bags: BagService, { cardId, bagName }: PageBag): Promise<PlainObject | null> {
  return (await bags.getBagByName(cardId, bagName))?.toJSON() ?? null;
}

interface BagOpener {
  readonly bags: BagService;
  readonly bus: EventBus;
  /** Of the page or the screen from which the bag is opened. */
  readonly sourceId: string;
}

export async function openPageBag({ cardId, bagName, guest }: PageBag, { bags, bus, sourceId }: BagOpener) {
  // Read first: to become the current one, a bag that is not there yet is made.
  const bag = await readPageBag(bags, { cardId, bagName });
  await bags.switchCurrentBag(cardId, bagName);
  const request = {
    sourceWidgetId: `applet-bag-${sourceId}`,
    sourceWidgetKind: 'applet',
    route: 'BagScreen',
    title: translate('bag.title'),
    params: { cardId, widgetKey: 'applet-bag', bagName, guest, initialBag: bag ?? undefined, bags },
    metadata: { hostingLevel: 'card', bag, source: EventSource.BRIDGE },
  };
  bus.emit<string>(Events.NAVIGATION_REQUESTED, request, 'AppBridge');
}

export const guestOf = (...settings: readonly PlainObject[]): boolean | undefined =>
  settings.map((given) => getField(given, 'guest', 'flag')).find((guest) => guest !== undefined);
