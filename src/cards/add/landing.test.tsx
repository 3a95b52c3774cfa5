import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { landInWallet } from './landing';

const syncNow = jest.fn(async () => undefined);
const showWallet = jest.fn();
const completed = jest.fn();

const image = { irregularShape: false, transparency: false, fitMode: 'contain' } as const;
const LANDING = {
  cardId: 'c',
  cardMasterId: 'm',
  cardCategories: ['cafe'],
  trigger: 'search',
  data: { id: 'c', image },
  borderRadius: 20,
  showWallet,
} as const;

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers();
  setPartyServices({ cardService: { syncNow } } as unknown as PartyServices);
});
afterEach(() => {
  jest.useRealTimers();
  clearPartyServices();
});

it.each([
  ['can not show the row', (callback: (rect: null) => void) => callback(null)],
  ['never answers', () => undefined],
])('shows the wallet and tells of the card once when the list %s', (_what, answer) => {
  const stops = [
    globalEventEmitter.on(Events.UI_CARD_LIST_PREPARE_FOR_LANDING, ({ cardCategories, callback }) => {
      expect(cardCategories).toEqual(['cafe']);
      answer(callback);
    }),
    globalEventEmitter.on(Events.CARD_ADD_COMPLETED, completed),
  ];
  landInWallet({ ...LANDING, source: () => null } as unknown as Parameters<typeof landInWallet>[0]);
  jest.advanceTimersByTime(10_000);
  for (const stop of stops) stop();
  expect(showWallet).toHaveBeenCalledTimes(1);
  expect(completed.mock.calls).toEqual([[{ cardId: 'c', cardMasterId: 'm', trigger: 'search' }]]);
  expect(syncNow).toHaveBeenCalledTimes(1);
});
