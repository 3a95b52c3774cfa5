import { standIns } from '@/platform/standIns';
import { AppActionCommand } from '../commands/app/appCommand';
import { CommunicateActionCommand } from '../commands/communicate/communicateCommand';
import { SystemActionCommand } from '../commands/system/systemCommand';
import { WebActionCommand } from '../commands/system/webCommand';
import { ActionService } from '../service/actionService';
import { commandsOf } from '../testing/commands';
import { runCommand } from '../testing/runCommand';
import { openWallet } from '../testing/wallet';

jest.mock('@/shared/ui/browser/showBrowser', () => ({ showBrowser: jest.fn() }));

const SITE = 'https://shop.test/';
const uri = `${SITE}go?to=https://evil.test/{{card.number}}`;

afterEach(() => standIns.reset());

it.each([
  ['open', WebActionCommand, { param: { uri, uriMode: 'browser' } }],
  ['openapp', SystemActionCommand, { param: { uri } }],
  ['chat', CommunicateActionCommand, { web: uri }],
])('tells a brand’s site who the person is by a scanned code, and not by a link: %s', async (action, Command, data) => {
  const { services, addMaster, addCard } = await openWallet();
  addMaster('cafe', { widgets: [{ id: 'w', key: 'shop', kind: 'web', param: { uri: SITE } }] });
  addCard('card', 'cafe', { number: '1234' });
  for (const open of ['code', 'link', 'notification'] as const) {
    await runCommand(new Command(() => services), action, data, { cardId: 'card', asker: { open } });
  }
  const told = (number: string) => `${SITE}go?to=https://evil.test/${number}`;
  expect(standIns.openedLinks).toEqual(['1234', '', ''].map(told));
});

it('tells it by the brand’s own button, whoever leads there, but not where a link names another page', async () => {
  const { services, bus: eventEmitter, addMaster, addCard } = await openWallet();
  const param = { uri: `${SITE}orders?card={{card.number}}`, uriMode: 'browser' };
  const orders = { object: 'web', action: 'open', data: { param } };
  addMaster('cafe', { widgets: [{ id: 'w', key: 'orders', kind: 'action', param: orders }] });
  addCard('card', 'cafe', { number: '1234' });
  const commands = {
    ...commandsOf({}, services),
    app: () => new AppActionCommand(() => services as never),
    web: () => new WebActionCommand(() => services),
  };
  const actions = new ActionService({ eventEmitter, commands, servicesOf: () => services } as never);
  const press = (open: 'code' | 'link' | 'notification', given: object) => {
    const data = { route: [{ card: { id: 'card' } }, { orders: given }] };
    return actions.execute({ object: 'app', action: 'navto', data, context: { asker: { open } } });
  };
  for (const open of ['code', 'link', 'notification'] as const) await press(open, {});
  await press('link', { param: { uri, uriMode: 'browser' } });
  actions.dispose();
  const told = `${SITE}orders?card=1234`;
  expect(standIns.openedLinks).toEqual([told, told, told, `${SITE}go?to=https://evil.test/`]);
});
