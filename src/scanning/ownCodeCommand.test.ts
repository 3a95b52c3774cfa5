import { runCommand } from '@/actions/testing/runCommand';
import { openWallet } from '@/actions/testing/wallet';
import { OrvikCodeActionCommand } from './ownCodeCommand';

const orvikCodeService = {
  decode: jest.fn(async () => ({ id: 't12' })),
  run: jest.fn(async (): Promise<object> => ({ success: false, uiActions: [] })),
  validate: jest.fn(async () => true),
};
let command: OrvikCodeActionCommand;
beforeEach(async () => {
  const services = { ...(await openWallet()).services, orvikCodeService };
  command = new OrvikCodeActionCommand(() => services as never);
});

it('hands a code on as if it had been scanned, on the card that is named', async () => {
  const data = { qrcode: 'x', validateTiming: false, cardContext: { id: 'c1', masterId: 'm1', name: 'Tea' } };
  expect(await runCommand(command, 'handle', data)).toMatchObject({ success: true, data: { handled: false } });
  const options = { validateTiming: false, validateVersion: true, cardContext: { id: 'c1', masterId: 'm1' } };
  expect(orvikCodeService.run).toHaveBeenCalledWith('x', options);
  expect(await runCommand(command, 'decode', data)).toMatchObject({ data: { id: 't12' } });
  expect(await runCommand(command, 'validate', data)).toMatchObject({ data: { valid: true } });
});

it('answers failures', async () => {
  expect(await runCommand(command, 'handle')).toMatchObject({ success: false, error: { code: 'MISSING_QRCODE' } });
  orvikCodeService.decode.mockRejectedValueOnce(new Error('Torn'));
  const error = { code: 'ORVIKCODE_ERROR', message: 'Torn', retryable: true };
  expect(await runCommand(command, 'decode', { qrcode: 'x' })).toMatchObject({ success: false, error });
  const offline = { code: 'EXECUTION_ERROR', message: 'Offline', category: 'network', retryable: true };
  orvikCodeService.run.mockResolvedValueOnce({ success: false, error: offline, uiActions: [] });
  const kept = { code: 'ORVIKCODE_ERROR', category: 'network' };
  expect(await runCommand(command, 'handle', { qrcode: 'x' })).toMatchObject({ success: false, error: kept });
});
