import { Events } from '@/core/events/catalogue';
import { getCurrentAppVersion } from '@/core/version/compareVersions';
import { standIns } from '@/platform/standIns';
import { nestedActions, runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import { AppActionCommand } from './appCommand';

let wallet: TestWallet;
let command: AppActionCommand;
const engageService = { clearUpdateDismissal: jest.fn(), nextEngage: jest.fn(async () => undefined) };

beforeEach(async () => {
  wallet = await openWallet();
  command = new AppActionCommand(() => ({ ...wallet.services, engageService }));
  wallet.bus.on(Events.NAVIGATION_REQUESTED, () => wallet.bus.emit(Events.ENGAGE_NAVIGATION_COMPLETED, { route: 'x' }));
});
afterEach(() => {
  standIns.reset();
  jest.clearAllMocks();
});

const navigations = () => wallet.heard(Events.NAVIGATION_REQUESTED);

it.each([{ id: '1' }, '{"id":"1"}'])('leads to a screen with %j', async (params) => {
  const result = await runCommand(command, 'navto', { route: 'Account', params });
  expect(result).toMatchObject({ success: true, data: { route: 'Account', navigated: true } });
  expect(navigations()).toMatchObject([{ route: 'Account', params: { id: '1' }, directNav: true }]);
});

it.each([
  [{}, 'route property is required'],
  [{ route: 7 }, 'route must be a string or array'],
  [{ route: 'Account', params: '{' }, 'params: must be valid JSON object'],
  [{ route: [] }, 'needs two elements'],
  [{ route: [{ card: {} }, { bag: {} }] }, 'needs card.id'],
  [{ route: [{ table: 1 }] }, 'must name something that can be shown'],
])('refuses %j', async (data, reason) => {
  const { success, error } = await runCommand(command, 'navto', data);
  expect(success).toBe(false);
  expect(error?.message).toContain(reason);
  expect(navigations()).toEqual([]);
});

describe('a path of the previous generation', () => {
  const path = [{ card: { id: 'c1' } }, { offers: { id: 'o1' } }];
  const withWidget = (param: object) => {
    wallet.addMaster('cafe', { widgets: [{ id: 'w', kind: 'action', key: 'offers', param }] });
    wallet.addCard('c1', 'cafe');
  };

  it('runs what the widget does when it is pressed', async () => {
    withWidget({ object: 'remote', action: 'api', data: { token: 'of the brand' } });
    const result = await runCommand(command, 'navto', { route: path });
    expect(result).toMatchObject({ success: true, data: { widgetKey: 'offers', executed: true, result: 'nested' } });
    const [nested, context] = nestedActions.execute.mock.calls[0] ?? [];
    expect(nested).toEqual({ object: 'remote', action: 'api', data: { token: 'of the brand', id: 'o1' } });
    expect(context).toMatchObject({ card: { id: 'c1' }, cardMaster: { id: 'cafe' } });
    expect(navigations()).toEqual([]);
  });

  it('tells each action of a chain which widget it belongs to', async () => {
    withWidget({ actions: [{ object: 'web', action: 'open', context: { placeId: 'p' } }] });
    await runCommand(command, 'navto', { route: path });
    expect(nestedActions.executeMultiple.mock.calls[0]?.[0]).toMatchObject([
      { object: 'web', context: { placeId: 'p', widgetKey: 'offers' } },
    ]);
  });

  it('opens the widget on its card where it does nothing by itself', async () => {
    await runCommand(command, 'navto', { route: path });
    expect(navigations()).toMatchObject([
      { route: 'CardDetail', params: { cardId: 'c1', widgetKey: 'offers', id: 'o1', navParam: { id: 'o1' } } },
    ]);
  });

  it.each([
    ['GiftCardScreen', { storedValue: { kind: 'giftcard' } }],
    ['CardJoinScreen', { discover: { preview: { headline: 'Join us' } } }],
    ['CardsList', {}],
  ])('to a brand leads to %s', async (route, fields) => {
    wallet.addMaster('cafe', fields);
    const result = await runCommand(command, 'navto', { route: [{ discover: { master: { id: 'cafe' } } }] });
    expect(result.data).toMatchObject({ masterId: 'cafe', route });
  });
});

it('offers an update only to an older app', async () => {
  const latestVersion = getCurrentAppVersion();
  expect(await runCommand(command, 'upgrade', { latestVersion })).toMatchObject({ data: { skipped: true } });
  await runCommand(command, 'upgrade', { latestVersion: '99.0', force: 'true' });
  expect(wallet.heard(Events.UPDATE_AVAILABLE)).toEqual([
    { type: 'recommended', current: latestVersion, latest: '99.0' },
  ]);
  expect(engageService.clearUpdateDismissal).toHaveBeenCalledTimes(1);
  expect(engageService.nextEngage).toHaveBeenCalledTimes(1);
});

it('says which verb it does not know', async () => {
  expect(await runCommand(command, 'fly')).toMatchObject({
    success: false,
    error: { code: 'UNSUPPORTED_ACTION', message: 'Unsupported app action: fly' },
  });
});
