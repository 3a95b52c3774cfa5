import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { setCodeScanner } from '@/forms/codeScanner';
import { buildWidget } from '@/widgets/testing/buildWidget';
import { PaymentWidget } from './paymentWidget';
import { PayWidget } from './payWidget';

beforeAll(() => globalI18nManager.init());

it('shows the way to the payment methods once there are any', async () => {
  const settingsService = { getPayments: () => ({ config: {} }) };
  const { widget, bus } = await buildWidget(PaymentWidget, { kind: 'payment' }, { settingsService });
  expect(widget.visible).toBe(false);
  const saved = { stripe: [{ id: 'visa', type: 'card', provider: 'stripe' }] };
  await SecureStorageService.storeCredentials(SecurityDomain.PAYMENT, 'anna.methods', saved);
  bus.emit(Events.PAYMENT_METHOD_ADDED, {});
  await until(() => widget.visible);
});

it.each([{ card: { provider: 'stripe' } }, { card: [{ provider: 'stripe' }] }])(
  'leads to the payment methods where cards can be saved: %j',
  async (config) => {
    const settingsService = { getPayments: () => ({ config }) };
    const { widget } = await buildWidget(PaymentWidget, { kind: 'payment' }, { settingsService });
    expect(widget.visible).toBe(true);
  },
);

it('knows which of its methods the phone can pay with, and cards when nobody can tell', async () => {
  const settingsService = { getPayments: () => ({ config: { card: {} } }) };
  const paymentService = { getSupportedMethods: async (types: string[]) => types.filter((type) => type !== 'alipay') };
  const { widget, heard } = await buildWidget(PaymentWidget, { kind: 'payment' }, { settingsService, paymentService });
  expect([widget.isMethodSupported('paynow'), widget.isMethodSupported('alipay')]).toEqual([true, false]);
  await widget.onPress();
  expect(heard(Events.NAVIGATION_REQUESTED)).toMatchObject([
    { route: 'PaymentManagement', params: { hasRegionalSupport: true } },
  ]);
  jest.spyOn(paymentService, 'getSupportedMethods').mockRejectedValue(new Error('locked'));
  await widget.refreshSupportedMethods();
  expect(widget.getSupportedMethods()).toEqual(['card']);
});

describe('at the till', () => {
  const card = { id: 'paying' };
  const asker = { open: 'code' };
  const payment = (data: PlainObject) => ({
    object: 'pay',
    action: 'preview',
    data: { cardMasterIds: ['m'], ...data },
    context: { asker },
  });
  const cardMaster = { id: 'm1', payments: { methods: { card: {}, storedvalue: {} } } };

  it.each([
    { why: 'with what the program takes', scanned: payment({}), answer: {}, methods: ['card', 'storedvalue'] },
    { why: 'with what the widget says', scanned: payment({}), param: { payments: ['paynow'] }, methods: ['paynow'] },
    { why: 'with what the code says', scanned: payment({ methods: ['alipay'] }), methods: ['alipay'] },
    {
      why: 'with the card that it takes, of which the code says nothing',
      scanned: payment({ cardRequired: true, card: { id: 'other' } }),
      answer: { card },
      payer: 'paying',
    },
    { why: 'never without that card', scanned: payment({ cardRequired: true }), answer: {}, isOver: true },
    { why: 'never for any other code', scanned: undefined, isOver: true },
  ])('pays $why', async ({ scanned, answer = {}, param = {}, methods, payer, isOver = false }) => {
    setCodeScanner({ mayOpen: async () => true, scan: async () => ({ type: 'QRCODE', value: 'code' }) });
    const execute = jest.fn(async (command: { action: string }) => {
      return { success: true, uiActions: [], data: command.action === 'discover' ? answer : undefined };
    });
    const services = {
      actionService: { execute, executeMultiple: jest.fn() },
      orvikCodeService: { readCommand: () => scanned },
    };
    const { widget } = await buildWidget(PayWidget, { kind: 'pay', param }, services, { cardMaster });
    await widget.onPress();
    const previews = execute.mock.calls.filter(([command]) => command.action === 'preview');
    expect(previews).toHaveLength(isOver ? 0 : 1);
    if (isOver) return;
    const context = { asker, ...(payer && { cardId: payer }) };
    expect(previews[0]?.[0]).toMatchObject({ data: { ...(methods && { methods }) } });
    expect(previews[0]?.[0]).toHaveProperty('context', context);
    // The app looks for the card by itself.
    expect(execute.mock.calls[0]?.[0]).not.toHaveProperty('context');
  });
});
