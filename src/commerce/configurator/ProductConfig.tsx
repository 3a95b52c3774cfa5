/** Picks the layout for a product, and says what it costs as it is chosen. */
import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { ConfigureNested } from './ConfigForm';
import type { LayoutProps } from './layout';
import { priceOfChoices } from './rules/choices';
import type { ConfigField } from './rules/fields';
import type { ItemConfig } from './rules/itemConfig';
import { prepareProductForm } from './rules/stockFocus';
import { StepperLayout } from './StepperLayout';
import { VerticalLayout } from './VerticalLayout';

export interface ProductConfigRequest extends Pick<LayoutProps, 'title' | 'imageUrl' | 'quantityConfig'> {
  /** "nested" for a product that belongs to another one, which then has the price. */
  readonly mode?: 'main' | 'nested';
  readonly itemConfig: ItemConfig;
  /** Made of the configuration unless given. */
  readonly fields?: readonly ConfigField[];
  readonly initialValues?: PlainObject;
  readonly stockFocusIds?: readonly (string | number)[];
  /** For how many pieces the choices count where they are made only once. */
  readonly existingQuantity?: number;
  readonly isEditMode?: boolean;
  /** Of one piece as it comes. */
  readonly basePrice?: number;
  readonly currencyCode?: string;
  /** By the number of its bundles unless given. */
  readonly layoutMode?: 'stepper' | 'vertical';
}

/** One piece as the person wants it. */
export interface ConfiguredPiece {
  readonly id: string;
  readonly formValues: PlainObject;
}

export interface ProductConfigProps extends ProductConfigRequest {
  /** One for each piece; none when the person wants none after all. */
  readonly onSuccess: (instances: readonly ConfiguredPiece[]) => void;
  readonly onCancel: () => void;
  readonly onConfigureNested: ConfigureNested;
}

const MOST_ON_ONE_PAGE = 3;

const hasComplexBundles = ({ bundles }: ItemConfig): boolean =>
  bundles.filter(({ isMainOptionsBundle }) => isMainOptionsBundle !== true).length > MOST_ON_ONE_PAGE;

export const isSteppedThrough = ({ layoutMode, itemConfig }: ProductConfigRequest): boolean =>
  layoutMode ? layoutMode === 'stepper' : hasComplexBundles(itemConfig);

/** Beside others on one page, a product's own options don't open by themselves. */
const keepClosed = (field: ConfigField): ConfigField => {
  const list = field.inputConfigs?.dynamicListConfig;
  return field.isMainOptionsBundle && list
    ? { ...field, inputConfigs: { dynamicListConfig: { ...list, autoOpenFirst: false } } }
    : field;
};

export function ProductConfig({ onSuccess, onCancel, onConfigureNested, ...request }: ProductConfigProps) {
  const { mode = 'main', itemConfig, fields, initialValues, stockFocusIds, currencyCode, basePrice } = request;
  const { quantityConfig, existingQuantity = 1, isEditMode = false, title, imageUrl } = request;
  const { t, locale } = useTranslation();
  const isStepper = isSteppedThrough(request);
  const form = useMemo(
    () => prepareProductForm({ itemConfig, fields, initialValues, stockFocusIds, currencyCode }),
    [itemConfig, fields, initialValues, stockFocusIds, currencyCode],
  );
  const isForEach = !isStepper && (quantityConfig?.max ?? 1) > 1;
  const copies = isForEach ? 1 : existingQuantity;

  const formatPrice = (pieces: readonly PlainObject[]): string | undefined => {
    if (basePrice === undefined || !currencyCode || pieces.length === 0) return undefined;
    const price = pieces.reduce((sum, choices) => sum + basePrice + priceOfChoices(itemConfig, choices), 0);
    return formatCurrencyDisplay(price * copies, currencyCode, locale);
  };
  const submit = (pieces: readonly PlainObject[]) =>
    onSuccess(pieces.flatMap((formValues) => Array.from({ length: copies }, () => ({ id: generateId(), formValues }))));
  const layout: LayoutProps = {
    ...form,
    fields: isStepper ? form.fields : form.fields.map(keepClosed),
    title,
    imageUrl,
    quantityConfig,
    isEditMode,
    formatPrice,
    onConfigureNested,
    submitText: t(isEditMode || mode === 'nested' ? 'buttons.confirm' : 'buttons.add'),
    onSubmit: submit,
    onCancel,
  };
  return isStepper ? <StepperLayout {...layout} /> : <VerticalLayout {...layout} />;
}
