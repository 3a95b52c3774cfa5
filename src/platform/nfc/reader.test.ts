import { nfc } from './index';

/** The library's manners: it gives the reader back a second after the end of a request, whoever has it by then. */
const mockReader = { isOpen: false, present: (): void => undefined, cancel: (): void => undefined };

jest.mock('react-native', () => ({ Platform: { OS: 'android' } }));
jest.mock('react-native-nfc-manager', () => ({
  __esModule: true,
  default: {
    start: async () => undefined,
    requestTechnology: () =>
      new Promise<void>((found, cancelled) => {
        mockReader.isOpen = true;
        mockReader.present = () => mockReader.isOpen && found();
        mockReader.cancel = () => cancelled(new Error(''));
      }),
    cancelTechnologyRequest: async () => {
      mockReader.cancel();
      await new Promise((resolve) => setTimeout(resolve, 1000));
      mockReader.isOpen = false;
    },
    getTag: async () => ({ id: '04' }),
  },
  Ndef: {},
  NfcError: { UserCancel: class {} },
  NfcTech: {},
}));

beforeEach(() => jest.useFakeTimers());
afterEach(async () => {
  await jest.advanceTimersByTimeAsync(2000);
  jest.useRealTimers();
});

it('reads a second tag that is asked for while the reader of the first still closes', async () => {
  const first = nfc.withTag(async ({ id }) => id);
  await jest.advanceTimersByTimeAsync(0);
  mockReader.present();
  expect(await first).toBe('04');
  await jest.advanceTimersByTimeAsync(500);

  const second = nfc.withTag(async ({ id }) => id);
  await jest.advanceTimersByTimeAsync(2000);
  mockReader.present();
  expect(await second).toBe('04');
});

it('lets only the latest request wait', async () => {
  const asked = [1, 2, 3].map(() => nfc.withTag(async () => 'read').catch(({ name }) => name));
  await jest.advanceTimersByTimeAsync(3000);
  void nfc.cancel();
  await jest.advanceTimersByTimeAsync(2000);
  expect(await Promise.all(asked)).toEqual(['NfcCancelled', 'NfcCancelled', 'NfcCancelled']);
});
