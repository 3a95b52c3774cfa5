import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, type TestWallet } from '@/actions/testing/wallet';
import { MessageActionCommand } from './messageCommand';

let wallet: TestWallet;
const requestMessage = jest.fn(async (..._given: string[]) => [{ id: 'a' }, { id: 'b' }] as never[]);
beforeEach(async () => {
  wallet = await openWallet();
  wallet.addMaster('tea');
  wallet.addCard('card', 'tea');
  requestMessage.mockClear();
});
const request = (data = {}, context = {}) => {
  const services = { ...wallet.services, messageService: { requestMessage } };
  const given = { masterId: 'tea', cardId: 'card', templateId: 'welcome', ...data };
  return runCommand(new MessageActionCommand(() => services), 'request', given, context);
};

it('answers the ids of what the brand has sent', async () => {
  expect(await request()).toEqual({ success: true, data: { action: 'request', messages: ['a', 'b'], count: 2 } });
  expect(requestMessage).toHaveBeenCalledWith('tea', 'card', 'welcome');
});

it('asks no other brand for a page', async () => {
  expect(await request({}, { asker: { page: 'coffee' } })).toMatchObject({
    success: false,
    error: { code: 'no_permission' },
  });
  expect(requestMessage).not.toHaveBeenCalled();
});

it('says what is missing, and what went wrong', async () => {
  await expect(request({ templateId: ' ' })).rejects.toThrow('Message Template ID is required');
  requestMessage.mockRejectedValueOnce(new Error('closed'));
  expect(await request()).toMatchObject({
    success: false,
    data: { action: 'request' },
    error: { code: 'MESSAGE_ERROR', message: 'Message action failed: closed', retryable: false },
  });
});
