/** Lets the person choose how they want a product, over whatever screen they are on. */

import { logger } from '@/core/log/logger';
import { ErrorBoundary } from '@/shared/ui/errors/ErrorBoundary';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { Spoken } from '@/shared/ui/primitives/Speaker';
import type { ConfigureNested } from './ConfigForm';
import {
  type ConfiguredPiece,
  isSteppedThrough,
  ProductConfig,
  type ProductConfigProps,
  type ProductConfigRequest,
} from './ProductConfig';
import type { ConfigField } from './rules/fields';
import { configOf } from './rules/itemConfig';

const log = logger('[showProductConfig]');

/** An empty list of instances means that the person wants none after all. */
type ProductConfigResult =
  | { readonly success: true; readonly instances: readonly ConfiguredPiece[] }
  /** Everything stays as it was. */
  | { readonly success: false; readonly cancelled: true }
  /** What the shop has written can't be shown. */
  | { readonly success: false; readonly error: Error };

interface GuardedProps extends ProductConfigProps {
  readonly onError: (error: Error) => void;
}

const Guarded = ({ onError, ...props }: GuardedProps) => (
  <ErrorBoundary fallback={null} onError={onError}>
    <ProductConfig {...props} />
  </ErrorBoundary>
);

/** What belongs to a product can have choices of its own, to any depth. */
const configureNestedBy =
  (speaker: string | undefined): ConfigureNested =>
  async (request) => {
    const { title, imageUrl, nested, existingConfig, isEditMode = false, multiInstanceConfig } = request;
    const { min = 1, max = 1, default: count = 1 } = multiInstanceConfig ?? {};
    const result = await showProductConfig({
      mode: 'nested',
      speaker,
      title,
      imageUrl: typeof imageUrl === 'string' ? imageUrl : undefined,
      fields: nested?.fields as readonly ConfigField[] | undefined,
      initialValues: existingConfig,
      itemConfig: configOf(nested?.source),
      ...(max > 1 && { quantityConfig: { min, max, default: count } }),
      existingQuantity: count,
      isEditMode: isEditMode && min === 0,
    });
    return result.success ? [...result.instances] : null;
  };

/** Answers once, when the configurator closes. */
export function showProductConfig({
  speaker,
  ...request
}: ProductConfigRequest & Spoken): Promise<ProductConfigResult> {
  const isSheet = request.mode !== 'nested' && isSteppedThrough(request);
  return new Promise((resolve, reject) => {
    const hide = (id: string) => (isSheet ? ModalManager.hideBottomSheet(id) : ModalManager.hideModal(id));
    let id: string | undefined;
    let isOver = false;
    const end = (result: ProductConfigResult): void => {
      if (isOver) return;
      isOver = true;
      if (id) hide(id);
      resolve(result);
    };
    const cancel = () => end({ success: false, cancelled: true });
    const content = {
      component: Guarded,
      speaker,
      props: {
        ...request,
        onSuccess: (instances: readonly ConfiguredPiece[]) => end({ success: true, instances }),
        onCancel: cancel,
        onError: (error: Error) => {
          log.error('Error:', {}, error);
          end({ success: false, error });
        },
        onConfigureNested: configureNestedBy(speaker),
      },
      disableBack: true,
      // Also when the whole screen goes.
      onClose: cancel,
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
