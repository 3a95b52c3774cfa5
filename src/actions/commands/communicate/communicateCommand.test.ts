import { standIns } from '@/platform/standIns';
import { runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import { CommunicateActionCommand } from './communicateCommand';

let wallet: TestWallet;
let command: CommunicateActionCommand;
beforeEach(async () => {
  wallet = await openWallet();
  wallet.addCard('c 1', 'cafe', { displayName: 'Anna & Co' });
  command = new CommunicateActionCommand(() => wallet.services);
});
afterEach(() => standIns.reset());

const CHAT = 'https://chat.test/send?text=Hi from {{card.displayName}}';

it.each([
  ['call', { number: '+65 (0)81-23' }, 'tel:+6508123'],
  ['call', { number: '0065 81' }, 'tel:+6581'],
  ['email', { address: 'a@b.test' }, 'mailto:a@b.test'],
  [
    'email',
    { address: 'a@b.test', cc: '', subject: 'For {{card.displayName}}{{spot.name}}', body: '1 & 2' },
    'mailto:a@b.test?cc=&subject=For%20Anna%20%26%20Co&body=1%20%26%202',
  ],
  ['sms', { recipients: ['+1', '+2'] }, 'sms:+1,+2'],
  ['sms', { recipients: '+1', body: 'Hi' }, 'sms:+1?body=Hi'],
  ['chat', { web: CHAT }, 'https://chat.test/send?text=Hi%20from%20Anna%20%26%20Co'],
  [
    'chat',
    { app: { uri: 'chat://send' }, web: { uri: CHAT } },
    'https://chat.test/send?text=Hi%20from%20Anna%20%26%20Co',
  ],
])('%s %j opens %s', async (action, data, link) => {
  expect(await runCommand(command, action, data, { cardId: 'c 1' })).toMatchObject({ success: true });
  expect(standIns.openedLinks).toEqual([link]);
});

it('says why no chat opens', async () => {
  const { error } = await runCommand(command, 'chat', { app: { uri: 'chat://send' } });
  expect(error?.message).toMatch(/^Failed to open app URL: .*chat:.* No web fallback available\.$/);
  expect((await runCommand(command, 'chat')).error?.code).toBe('missing_param');
});

it('shares a message, and takes a closed sheet for an answer', async () => {
  await runCommand(command, 'messaging', { message: 'Hi {{person.givenName}}', subject: 'News' });
  expect(standIns.sharedItems).toEqual([{ message: 'Hi Anna', title: 'News' }]);
  standIns.dismissShares();
  expect(await runCommand(command, 'messaging', { message: 'Hi' })).toMatchObject({
    success: true,
    data: { cancelled: true },
  });
});
