import { translate } from '@/core/i18n/translate';
import { copyToClipboard } from '@/core/util/clipboard';
import { delay } from '@/core/util/timing';
import { TAB_BAR_CONSTANTS } from '@/shared/ui/theme/tokens';
import {
  OverlayManager,
  type ToastIcon,
  ToastPosition,
  type ToastProps,
  ToastType,
  ToastVariant,
} from './overlayManager';

interface ToastOptions extends Omit<ToastProps, 'message' | 'type'> {
  /** Lets this toast stand beside others: it replaces only those of the same tag. */
  readonly tag?: string;
}

const ICONS: ReadonlyMap<string, ToastIcon> = new Map([
  [ToastType.SUCCESS, { name: 'checkcircle-checked' }],
  [ToastType.ERROR, { name: 'alert' }],
  [ToastType.WARNING, { name: 'warning' }],
  [ToastType.INFO, { name: 'info' }],
]);

/** Resolves with the toast's id. */
export async function showToast(
  message: string,
  type: ToastProps['type'] = ToastType.INFO,
  { tag, position = ToastPosition.TOP, variant = ToastVariant.BLUR, icon, ...options }: ToastOptions = {},
): Promise<string> {
  const usual = variant === ToastVariant.SOLID ? ICONS.get(type) : undefined;
  const shown = icon === undefined ? usual : icon;
  return OverlayManager.showToast({ ...options, message, type, position, variant, icon: shown }, tag);
}

/** At the top as all are: in the middle of a screen, and of a dialog, there are things to press. */
const ofType =
  (type: ToastType) =>
  (message: string, options?: ToastOptions): Promise<string> =>
    showToast(message, type, options);

export const showSuccessToast = ofType(ToastType.SUCCESS);
export const showErrorToast = ofType(ToastType.ERROR);
export const showInfoToast = ofType(ToastType.INFO);
export const showWarningToast = ofType(ToastType.WARNING);

/** What comes at once needs no word that it is coming. */
const PATIENCE_MS = 200;

/** A wait can take long: the header's buttons and the bar at the bottom stay free. */
const ABOVE_THE_BAR = { position: ToastPosition.BOTTOM, topOffset: TAB_BAR_CONSTANTS.HEIGHT + 20 };

/** Says what the person waits for, as long as they do. */
export async function toastDuring<T>(message: string, work: Promise<T>): Promise<T> {
  const ended = new AbortController();
  const options = { ...ABOVE_THE_BAR, tag: 'waiting', isBusy: true, icon: null, duration: 0 };
  const shown = delay(PATIENCE_MS, ended.signal).then(() =>
    ended.signal.aborted ? undefined : showToast(message, ToastType.INFO, options),
  );
  try {
    return await work;
  } finally {
    ended.abort();
    const toast = await shown;
    if (toast) OverlayManager.hide(toast);
  }
}

/** Shows how many there are now, large, after the person has changed it. */
export const showQuantityToast = async (quantity: number): Promise<string> =>
  OverlayManager.showQuantityToast({ quantity, duration: 1500 });

/** Copies the text and says so, by its name where it has one. A browser may refuse, which is said, too. */
export async function copyWithToast(text: string, name?: string): Promise<void> {
  if (await copyToClipboard(text)) await showClipboardToast(name);
  else await showErrorToast(translate('common.notCopied'));
}

/** For whoever has copied something by themselves. */
export function showClipboardToast(value?: string): Promise<string> {
  const message = value ? translate('common.copiedValueToClipboard', { value }) : translate('common.copiedToClipboard');
  return showInfoToast(message, { duration: 1000 });
}

/** Names those who got it. */
export const showSharingSuccessToast = (count: number, entityName: string): Promise<string> =>
  showSuccessToast(
    translate(count === 1 ? 'sharing.toast.shareSuccess' : 'sharing.toast.shareSuccessMultiple', { entityName, count }),
  );

export const showSharingErrorToast = (error: string): Promise<string> =>
  showErrorToast(translate('sharing.toast.shareFailed', { error }));

export const showPermissionDeniedToast = (): Promise<string> =>
  showErrorToast(translate('sharing.toast.contactPermissionRequired'));
