import { links } from '@/platform/links';

const NFC_SETTINGS = 'android.settings.NFC_SETTINGS';

/** The system's NFC page, or the app's own where there is none. */
export async function openNfcSettings(): Promise<void> {
  try {
    await links.sendIntent(NFC_SETTINGS);
  } catch {
    await links.openAppSettings();
  }
}
