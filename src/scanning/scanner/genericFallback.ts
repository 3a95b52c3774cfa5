/** Codes that nobody in the app knows: a web address opens, anything else is shown and can be copied. */

import { quote } from '@/actions/command/consent';
import { translate } from '@/core/i18n/translate';
import { isRemoteUrl, isUrl } from '@/core/util/url';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { copyWithToast } from '@/shared/ui/overlays/toasts';
import type { DetectedBarcode } from '../scanRecords';

async function isOpened(text: string): Promise<boolean> {
  if (!isUrl(text)) return false;
  try {
    await links.open(addressOf(isRemoteUrl(text) ? text : `https://${text}`));
    return true;
  } catch {
    return false;
  }
}

export async function handleGenericScanFallback({
  type,
  value,
}: Pick<DetectedBarcode, 'value'> & { readonly type: string }): Promise<'opened-url' | 'shown-dialog'> {
  const text = value.trim();
  if (await isOpened(text)) return 'opened-url';
  await showSystemDialog({
    title: translate(type === 'QRCODE' ? 'scan.scannedQrCodeTitle' : 'scan.scannedBarcodeTitle'),
    message: quote(text),
    buttons: [
      { title: translate('buttons.ok'), style: 'cancel' },
      { title: translate('buttons.copy'), onPress: () => void copyWithToast(text) },
    ],
  });
  return 'shown-dialog';
}
