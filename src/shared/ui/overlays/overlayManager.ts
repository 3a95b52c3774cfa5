/**
 * What lies over every screen for a moment, raised by any code: toasts, a count that has changed,
 * and the one overlay that blocks the screen while somebody waits. The host of the running mode
 * draws it.
 */
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';
import type { IconType } from '@/shared/ui/primitives/OrvikIcon';

export const ToastType = { SUCCESS: 'success', ERROR: 'error', INFO: 'info', WARNING: 'warning' } as const;
export type ToastType = (typeof ToastType)[keyof typeof ToastType];

export const ToastVariant = { SOLID: 'solid', BLUR: 'blur' } as const;
export type ToastVariant = (typeof ToastVariant)[keyof typeof ToastVariant];

export const ToastPosition = {
  TOP: 'top',
  BOTTOM: 'bottom',
  CENTER: 'center',
  /** A banner across the top edge. */
  TOP_FULL_WIDTH: 'top-full-width',
} as const;
export type ToastPosition = (typeof ToastPosition)[keyof typeof ToastPosition];

export interface ToastIcon {
  readonly name: string;
  readonly type?: IconType;
  readonly color?: string;
  /** Draws the icon on a disc of this colour. */
  readonly background?: string;
}

/** Type and position may come from outside; what is unknown is drawn as information, as a banner. */
export interface ToastProps {
  readonly message: string;
  /** Whose words these are, where not the app's own. */
  readonly speaker?: string;
  readonly type?: ToastType | (string & {});
  readonly variant?: ToastVariant;
  readonly blurConfig?: { readonly blurType?: string; readonly blurAmount?: number };
  readonly icon?: ToastIcon | null;
  /** A ring turns in the icon's place. */
  readonly isBusy?: boolean;
  readonly position?: ToastPosition | (string & {});
  /** Further from the edge than usual. */
  readonly topOffset?: number;
  /** Milliseconds until the toast closes by itself; 0 leaves that to a tap. */
  readonly duration?: number;
  readonly style?: StyleProp<ViewStyle>;
  readonly textStyle?: StyleProp<TextStyle>;
}

export type OverlayPlacement = 'top' | 'center' | 'bottom';

export interface ToastItem {
  readonly kind: 'toast';
  readonly id: string;
  /** The toasts that this one replaces; without a tag it replaces all. */
  readonly tag?: string;
  readonly placement: OverlayPlacement;
  readonly props: ToastProps;
}

export interface QuantityProps {
  readonly quantity: number;
  /** Milliseconds until it is gone; 0 leaves it there. */
  readonly duration?: number;
  readonly style?: StyleProp<ViewStyle>;
}

export interface QuantityItem {
  readonly kind: 'quantity';
  readonly id: string;
  readonly placement: 'center';
  readonly props: QuantityProps;
}

export interface LoadingItem {
  readonly kind: 'loading';
  readonly id: string;
  readonly placement: 'center';
  readonly props: Partial<Pick<ToastProps, 'message' | 'speaker'>>;
}

type OverlayItem = ToastItem | QuantityItem | LoadingItem;

const LOADING_ID = 'loading_overlay';

const PLACEMENTS: ReadonlyMap<string | undefined, OverlayPlacement> = new Map([
  [ToastPosition.BOTTOM, 'bottom'],
  [ToastPosition.CENTER, 'center'],
]);

class OverlayManagerClass {
  private items: readonly OverlayItem[] = [];
  private readonly listeners = new Set<() => void>();
  private madeIds = 0;
  /** How many wait behind the loading overlay. */
  private waiting = 0;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** A new list after every change. */
  readonly getItems = (): readonly OverlayItem[] => this.items;

  /** Returns the toast's id. */
  showToast(props: ToastProps, tag?: string): string {
    const isReplaced = (item: OverlayItem) => item.kind === 'toast' && (!tag || item.tag === tag);
    const id = this.makeId('toast');
    const toast: ToastItem = { kind: 'toast', id, tag, placement: PLACEMENTS.get(props.position) ?? 'top', props };
    this.set([...this.items.filter((item) => !isReplaced(item)), toast]);
    return id;
  }

  /** A new count takes the place of the last one. Returns its id. */
  showQuantityToast(props: QuantityProps): string {
    const quantity: QuantityItem = { kind: 'quantity', id: this.makeId('quantity'), placement: 'center', props };
    this.set([...this.items.filter(({ kind }) => kind !== 'quantity'), quantity]);
    return quantity.id;
  }

  /** Each call wants its `hideLoading`; the message is that of the latest. */
  showLoading(props: LoadingItem['props'] = {}): void {
    this.waiting += 1;
    const loading: LoadingItem = { kind: 'loading', id: LOADING_ID, placement: 'center', props };
    const isShown = this.items.some(({ id }) => id === LOADING_ID);
    this.set(isShown ? this.items.map((item) => (item.id === LOADING_ID ? loading : item)) : [...this.items, loading]);
  }

  hideLoading(): void {
    if (this.waiting === 0) return;
    this.waiting -= 1;
    if (this.waiting === 0) this.hide(LOADING_ID);
  }

  readonly hide = (id: string): void => {
    const rest = this.items.filter((item) => item.id !== id);
    if (rest.length < this.items.length) this.set(rest);
  };

  clear(): void {
    if (this.items.length === 0) return;
    this.waiting = 0;
    this.set([]);
  }

  private makeId(kind: OverlayItem['kind']): string {
    this.madeIds += 1;
    return `${kind}_${Date.now()}_${this.madeIds}`;
  }

  private set(items: readonly OverlayItem[]): void {
    this.items = items;
    for (const listener of this.listeners) listener();
  }
}

export const OverlayManager = new OverlayManagerClass();
