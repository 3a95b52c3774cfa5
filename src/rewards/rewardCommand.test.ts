import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, type TestWallet } from '@/actions/testing/wallet';
import { RewardActionCommand } from './rewardCommand';

let wallet: TestWallet;
const requestReward = jest.fn();
beforeEach(async () => {
  wallet = await openWallet();
  requestReward.mockReset().mockResolvedValue([{ id: 'new' }]);
});

const run = (data: object) =>
  runCommand(
    new RewardActionCommand(() => ({ ...wallet.services, rewardService: { requestReward } }) as never),
    'request',
    {
      masterId: 'club',
      cardId: 'card',
      ...data,
    },
  );

it('asks the brand for a stamp card, and says what it did not get', async () => {
  expect(await run({ id: 'cups' })).toMatchObject({ success: true, data: { rewards: ['new'], count: 1 } });
  expect(requestReward).toHaveBeenCalledWith('club', 'card', 'cups', undefined);
  requestReward.mockRejectedValue(new Error('Quantity must be between 1 and 10'));
  expect(await run({ id: 'cups', quantity: 11 })).toMatchObject({
    success: false,
    error: { code: 'REWARD_ERROR', message: 'Reward action failed: Quantity must be between 1 and 10' },
  });
});
