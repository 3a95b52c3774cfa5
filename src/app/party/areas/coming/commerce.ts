import { translate } from '@/core/i18n/translate';
import type { BagService } from '@/shared/bag/bagService';
import type { ProductConfigurator } from '@/shared/bag/productConfigurator';
import { showInfoToast } from '@/shared/ui/overlays/toasts';
import { type Anything, refuse } from './refusals';

/** No card has a bag yet. Whoever wants one hears that it was no fault of theirs. */
async function refuseBag(..._given: Anything): Promise<never> {
  void showInfoToast(translate('actions.notYet.message'));
  return refuse();
}

export const bagService: BagService = {
  getBagByName: async () => null,
  getCurrentBag: async () => null,
  isLocked: () => false,
  createBag: refuseBag,
  buildTransientBag: refuseBag,
  switchCurrentBag: refuseBag,
  // Also asked for while nobody looks.
  clearBag: refuse,
  applyPolicyToBag: refuse,
  addItem: refuseBag,
  updateItem: refuseBag,
  updateItemQuantity: refuseBag,
  removeItem: refuseBag,
  setAddon: refuseBag,
};

/** Only what goes into a bag is configured. */
export const productConfigurator: ProductConfigurator = {
  prepare: () => ({ fields: [], initialValues: {}, itemConfig: {} }),
  show: async () => null,
  readChoice: () => ({}),
};
