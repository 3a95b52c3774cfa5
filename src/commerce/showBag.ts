/** Shows a card's bag over whatever screen the person is on. */
import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { getField, getText, getValue, isObject, type PlainObject, textsIn } from '@/core/util/objects';
import { DEFAULT_BAG } from '@/shared/bag/bagService';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { BagScreen } from './bagScreen/BagScreen';
import { BagService } from './bagService';
import type { Through } from './through';

/** The one that is open. */
let open: { readonly close: () => void } | null = null;

export const closeBag = (): void => open?.close();

function originOf(request: PlainObject) {
  const text = (name: string) => getText(request, name);
  return {
    widgetKey: text('widgetKey'),
    hostingLevel: text('hostingLevel'),
    startTime: getField(request, 'options.startTime', 'number'),
    through: getField(request, 'through', 'object') as Through | undefined,
    guest: getField(request, 'guest', 'flag'),
    paymentMethods: textsIn(getValue(request, 'paymentMethods')),
    addMoreWidgetKey: getField(request, 'addMoreOpensWidget', 'flag') ? text('addMoreWidgetKey') : undefined,
  };
}

/** A message that sells something keeps its own bag, and hands the service over that keeps it. */
const keeperOf = ({ bags }: PlainObject): BagService =>
  bags instanceof BagService ? bags : getPartyServices().bagService;

/** Takes what widgets, actions and pages say when they ask for a bag. */
export function showBag(request: PlainObject, bags: BagService = keeperOf(request)): void {
  const cardId = getText(request, 'cardId');
  if (!cardId) return;
  // Two bags over each other would both be the one that is ordered.
  open?.close();
  let id: string | undefined;
  let isClosed = false;
  const close = () => {
    isClosed = true;
    if (id) ModalManager.hideModal(id);
  };
  const own = { close };
  open = own;
  const initialBag = [getValue(request, 'initialBag'), getValue(request, 'bag')].find(isObject);
  void ModalManager.showModal({
    component: BagScreen,
    props: {
      ...originOf(request),
      title: translate('bag.title'),
      bags,
      cardId,
      bagName: getText(request, 'bagName') || DEFAULT_BAG,
      initialBag,
    },
    position: 'full',
    animationType: 'slide',
    backdrop: false,
    isLasting: true,
    onClose: () => {
      if (open === own) open = null;
    },
  }).then((shown) => {
    id = shown;
    if (isClosed) ModalManager.hideModal(shown);
  });
}
