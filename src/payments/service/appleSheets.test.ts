import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { ApplePayAnswer } from '@/platform/walletSheets/types';
import type { PaymentLeg } from '../payment';
import { GenericPaymentProvider } from '../providers/template';
import { PaymentRun, type RunSources } from './run';

const mockClosed: unknown[] = [];
const mockSheet = { answer: null as ApplePayAnswer | null };

jest.mock('@/platform/walletSheets', () => ({
  walletSheets: {
    googlePay: null,
    applePay: {
      presentApplePay: async () => {
        if (!mockSheet.answer) throw new Error('User cancelled Apple Pay');
        return mockSheet.answer;
      },
      completeApplePay: async (...end: unknown[]) => void mockClosed.push(end),
    },
  },
}));

const PAID: ApplePayAnswer = {
  paymentData: { data: 'sealed' },
  paymentMethod: { network: 'Visa' },
  transactionIdentifier: 't1',
  __applePayTxId: 'sheet',
};
const leg: PaymentLeg = { method: 'applepay', provider: 'mypay', amount: 12.5, currency: 'SGD', cardId: 'c1' };
const config = {
  merchantIdentifier: 'merchant.shop',
  intentTemplates: { applepay: { fields: ['amount'], paymentDataNesting: true } },
};

async function pay(answer: () => unknown) {
  const sent: unknown[] = [];
  const call = async (_group: string, _name: string, body: { payments: unknown }) => {
    sent.push(body.payments);
    return answer();
  };
  const sources = {
    eventEmitter: bus,
    remoteService: { call },
    openOrders: {
      send: (_note: unknown, work: () => unknown) => work(),
      amend: () => undefined,
      refuse: () => undefined,
    },
    pendingPayments: {
      end: async () => 'refused',
      accept: async () => bus.emit<string>(Events.BAG_CLEARED, { cardId: 'c1' }, 'test'),
      take: () => undefined,
      during: (_pending: unknown, work: () => unknown) => work(),
      commit: async () => [],
      forget: () => undefined,
      letGo: () => undefined,
    },
  } as unknown as RunSources;
  const note = { orderId: 'o1', masterId: 'm1', personId: 'p1', total: 12.5, currency: 'SGD', sentAt: '' };
  const plan = { legs: [leg], call: 'orderPay', body: {}, idempotencyKey: 'k', type: 'product', note } as const;
  const parts = [{ leg, provider: new GenericPaymentProvider('mypay', config) }];
  const [result] = await new PaymentRun(plan, parts, sources, () => 'id').pay().catch(({ code }) => [{ code }]);
  return { sent, result, closed: mockClosed.splice(0) };
}

it("keeps Apple's sheet open until the server has answered, and shows there how it went", async () => {
  mockSheet.answer = PAID;
  const intent = { id: 'pi', status: 'succeeded' };
  expect(await pay(() => ({ payment: { intent } }))).toMatchObject({
    sent: [
      [
        {
          method: 'applepay',
          intent: {
            amount: 12.5,
            paymentData: { merchantIdentifier: 'merchant.shop', data: 'sealed' },
            transactionIdentifier: 't1',
          },
        },
      ],
    ],
    result: { success: true },
    closed: [['sheet', true]],
  });
  expect(await pay(() => ({}))).toMatchObject({ closed: [['sheet', false]] });
});

it('sends nothing when the person closes the sheet', async () => {
  mockSheet.answer = null;
  expect(await pay(() => ({}))).toEqual({ sent: [], result: { code: 'payment_canceled' }, closed: [] });
});
