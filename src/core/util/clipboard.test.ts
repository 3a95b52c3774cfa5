import { clipboard } from '@/platform/clipboard';
import { clipboardControls } from '@/platform/clipboard/index.web';
import { copyMobileNumber, copyMobileNumbers, getFromClipboard, hasClipboardContent } from './clipboard';

beforeEach(() => clipboardControls.copy('before'));

it.each([
  { numbers: ['+6591234567', ' ', '4915112345678'], isCopied: true, text: '6591234567, 4915112345678' },
  { numbers: ['', '  '], isCopied: false, text: 'before' },
])('copies $numbers as "$text"', async ({ numbers, isCopied, text }) => {
  expect(await copyMobileNumbers(numbers)).toBe(isCopied);
  expect(await getFromClipboard()).toBe(text);
});

it('answers where a browser refuses the clipboard', async () => {
  jest.spyOn(clipboard, 'write').mockRejectedValueOnce(new Error('NotAllowedError'));
  expect(await copyMobileNumber('+6591234567')).toBe(false);
  jest.spyOn(clipboard, 'read').mockRejectedValueOnce(new Error('NotAllowedError'));
  expect(await hasClipboardContent()).toBe(false);
  expect(await hasClipboardContent()).toBe(true);
});
