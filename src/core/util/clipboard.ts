/** The clipboard for whoever goes on without it: a browser or the person may refuse it. */
import { logger } from '@/core/log/logger';
import { stripMobilePlus } from '@/core/phone/digits';
import { clipboard } from '@/platform/clipboard';

const log = logger('clipboardUtils');

/** Whether it is there now. */
export async function copyToClipboard(text: string): Promise<boolean> {
  try {
    await clipboard.write(text);
    return true;
  } catch (cause) {
    log.warn('Failed to copy to clipboard', {}, cause);
    return false;
  }
}

/** Empty when there is none. */
export async function getFromClipboard(): Promise<string> {
  try {
    return await clipboard.read();
  } catch (cause) {
    log.warn('Failed to get from clipboard', {}, cause);
    return '';
  }
}

export const hasClipboardContent = async (): Promise<boolean> => (await getFromClipboard()) !== '';

/** As digits: the search of a messenger takes no "+". Blank ones are left out; false when no number is left. */
export async function copyMobileNumbers(numbers: readonly string[]): Promise<boolean> {
  const known = numbers.filter((number) => number.trim() !== '');
  return known.length > 0 && copyToClipboard(known.map(stripMobilePlus).join(', '));
}

export const copyMobileNumber = (number: string): Promise<boolean> => copyMobileNumbers([number]);
