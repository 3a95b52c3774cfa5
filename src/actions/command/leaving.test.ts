import { standIns } from '@/platform/standIns';
import { CommunicateActionCommand } from '../commands/communicate/communicateCommand';
import { SystemActionCommand } from '../commands/system/systemCommand';
import { WebActionCommand } from '../commands/system/webCommand';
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
