/**
 * No screen uses this yet: a card lays its widgets out in `layout.ts`.
 * How widgets are laid out at each level: on their card as it has room for them, elsewhere by whose they are.
 */
import { WidgetHostingLevel } from '../vocabulary';

interface WidgetLayout {
  readonly layoutVariant: 'grid' | 'sectioned' | 'list';
  readonly columns?: number;
  readonly spacing: number;
  readonly showMerchantLabels: boolean;
  readonly showCardLabels: boolean;
  readonly groupBy: 'merchant' | 'card' | 'none';
  readonly maxItems: number;
}

export const WIDGET_LAYOUTS: { readonly [Level in WidgetHostingLevel]: WidgetLayout } = {
  app: {
    layoutVariant: 'grid',
    columns: 2,
    spacing: 16,
    showMerchantLabels: true,
    showCardLabels: true,
    groupBy: 'merchant',
    maxItems: 50,
  },
  merchant: {
    layoutVariant: 'sectioned',
    spacing: 12,
    showMerchantLabels: false,
    showCardLabels: true,
    groupBy: 'card',
    maxItems: 20,
  },
  card: {
    layoutVariant: 'list',
    spacing: 12,
    showMerchantLabels: false,
    showCardLabels: false,
    groupBy: 'none',
    maxItems: 10,
  },
};

export const useWidgetLayout = (level: WidgetHostingLevel = WidgetHostingLevel.CARD): WidgetLayout =>
  WIDGET_LAYOUTS[level];
