import { getValue } from '@/core/util/objects';
import type { PaymentMethod } from '@/payments/methods';
import type { PaymentResult } from '@/payments/payment';
import type { PaymentOutcome, PaymentRequest } from '@/payments/request';
import type { RemoteService } from '@/remote/service';
import type { CardPayments } from '../purchase/payments';

type Method = Pick<PaymentMethod, 'key' | 'type'>;
const CARD: Method = { key: 'visa', type: 'card' };

/** What cards are sold by. */
type SaleOrder = Required<Extract<PaymentRequest['order'], { readonly mode: 'orderpay' }>>;
export type SaleRequest = PaymentRequest & { readonly order: SaleOrder };
/** As much of an answer as a test cares for. */
interface Answer {
  readonly status: PaymentOutcome['status'];
  readonly result?: object;
}
type Paid = PaymentResult & Required<Pick<PaymentResult, 'syncData'>>;
type Charge = (request: SaleRequest) => Promise<{ syncData: unknown }>;

/** Takes the money where the shop is the backend's. */
export const chargeAtBackend =
  (service: Pick<RemoteService, 'call'>): Charge =>
  async ({ order: { payload, display } }) => {
    const { masterId } = payload.order;
    const payments = [{ method: CARD.type, amount: display.totalPrice }];
    const reply = await service.call('Cards', 'orderPay', { masterId, ...payload, payments });
    return { syncData: getValue(reply, 'sync') };
  };

/** Payments in the hands of a test: it has the sheet that is open, and says how it ends. */
export class PlayedPayments implements CardPayments {
  readonly requests: SaleRequest[] = [];
  methods: readonly Method[] = [CARD];
  private answer: (answer: PaymentOutcome) => void = () => undefined;

  constructor(private readonly takeMoney: Charge) {}

  readonly getAvailableMethods = async (): Promise<readonly PaymentMethod[]> =>
    this.methods as readonly PaymentMethod[];

  readonly show = (request: PaymentRequest): Promise<PaymentOutcome> => {
    this.requests.push(request as SaleRequest);
    return new Promise((resolve) => {
      this.answer = resolve;
    });
  };

  get request(): SaleRequest {
    const request = this.requests.at(-1);
    if (!request) throw new Error('No payment was asked for');
    return request;
  }

  /** The money has gone; nobody has been told yet. */
  readonly charge = async () => (await this.takeMoney(this.request)) as Paid;

  async succeed(): Promise<void> {
    const result = await this.charge();
    this.close({ status: 'success', result });
  }

  close(answer: Answer): void {
    this.answer(answer as PaymentOutcome);
  }
}
