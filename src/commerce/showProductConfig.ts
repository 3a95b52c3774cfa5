/** Lets the person choose how they want a product, over whatever screen they are on. */

import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { ConfigureNested } from './configurator/ConfigForm';
import { hasComplexBundles, ProductConfig, type ProductConfigRequest } from './configurator/ProductConfig';
import type { ConfigField } from './configurator/rules/fields';
import { configOf } from './configurator/rules/itemConfig';

/** What belongs to a product can have choices of its own, to any depth. */
const configureNested: ConfigureNested = async (request) => {
  const { title, imageUrl, nested, existingConfig, isEditMode = false, multiInstanceConfig } = request;
  const { min = 1, max = 1, default: count = 1 } = multiInstanceConfig ?? {};
  const pieces = await showProductConfig({
    mode: 'nested',
    title,
    imageUrl: typeof imageUrl === 'string' ? imageUrl : undefined,
    fields: nested?.fields as readonly ConfigField[] | undefined,
    initialValues: existingConfig,
    itemConfig: configOf(nested?.source),
    ...(max > 1 && { quantityConfig: { min, max, default: count } }),
    existingQuantity: count,
    isEditMode: isEditMode && min === 0,
  });
  return pieces?.map((formValues) => ({ id: generateId(), formValues })) ?? null;
};

/**
 * Answers the choices for each piece that the person wants, as many as there are pieces. An empty list means
 * none after all, null that they gave up and everything stays as it was.
 */
export function showProductConfig(request: ProductConfigRequest): Promise<readonly PlainObject[] | null> {
  const isSheet = request.mode !== 'nested' && hasComplexBundles(request.itemConfig);
  return new Promise((resolve, reject) => {
    const hide = (id: string) => (isSheet ? ModalManager.hideBottomSheet(id) : ModalManager.hideModal(id));
    let id: string | undefined;
    let isOver = false;
    const end = (pieces: readonly PlainObject[] | null): void => {
      if (isOver) return;
      isOver = true;
      if (id) hide(id);
      resolve(pieces);
    };
    const content = {
      component: ProductConfig,
      props: { ...request, onAnswer: end, onConfigureNested: configureNested },
      disableBack: true,
      // Also when the whole screen goes.
      onClose: () => end(null),
    };
    const shown = isSheet
      ? ModalManager.showBottomSheet({ ...content, backdropPressBehavior: 'none', hideHandle: true })
      : ModalManager.showModal({
          ...content,
          position: 'full',
          animationType: 'slide',
          backdrop: false,
          backdropDismiss: false,
        });
    shown.then((known) => {
      id = known;
      if (isOver) hide(known);
    }, reject);
  });
}
