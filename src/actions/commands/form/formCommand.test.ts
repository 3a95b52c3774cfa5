import { Events } from '@/core/events/catalogue';
import { runCommand } from '../../testing/runCommand';
import { openWallet, type TestWallet } from '../../testing/wallet';
import { FormActionCommand } from './formCommand';

let wallet: TestWallet;
let command: FormActionCommand;
const validateForm = jest.fn(() => ({ valid: false, errors: { name: { message: 'Missing' } }, warnings: {} }));

beforeEach(async () => {
  wallet = await openWallet();
  command = new FormActionCommand(() => wallet.services, validateForm);
});

it('judges values by the schema of their form', async () => {
  const schema = { required: ['name'] };
  const result = await runCommand(command, 'validate', { form: { schema }, data: { age: 3 } });
  expect(validateForm).toHaveBeenCalledWith(schema, { age: 3 });
  expect(result).toMatchObject({ success: true, data: { valid: false, errors: [{ message: 'Missing' }] } });
});

describe('a picker', () => {
  const answerWith = (answer: object) =>
    wallet.bus.on(Events.UI_MODAL_SHOW, (request) => {
      if (request.modalType === 'picker') request.onResult?.({ dismissed: false, ...answer });
    });

  it('hands on what was picked', async () => {
    answerWith({ data: '0900' });
    const result = await runCommand(command, 'showpicker', {
      type: 'time',
      title: 'When?',
      options: { minuteInterval: 5 },
    });
    expect(result).toMatchObject({ success: true, value: '0900', data: { pickerType: 'time' } });
    expect(wallet.heard(Events.UI_MODAL_SHOW)).toMatchObject([
      { modalType: 'picker', pickerType: 'time', options: { minuteInterval: 5 }, fieldProps: { title: 'When?' } },
    ]);
  });

  it('fails when it is closed, or of no type', async () => {
    answerWith({ dismissed: true });
    expect(await runCommand(command, 'showpicker', { type: 'date' })).toMatchObject({
      error: { code: 'USER_DISMISSED' },
    });
    expect(await runCommand(command, 'showpicker')).toMatchObject({ error: { code: 'VALIDATION_ERROR' } });
  });
});
