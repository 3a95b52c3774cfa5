import { getValue } from '@/core/util/objects';
import type { RemoteService } from '@/remote/service';
import type { CardPayments, PaymentAnswer, PaymentMethod, PaymentRequest } from '../purchase/payments';

const CARD: PaymentMethod = { key: 'visa', type: 'card' };

type Charge = (request: PaymentRequest) => Promise<{ syncData: unknown }>;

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
  readonly requests: PaymentRequest[] = [];
  methods: readonly PaymentMethod[] = [CARD];
  private answer: (answer: PaymentAnswer) => void = () => undefined;

  constructor(private readonly takeMoney: Charge) {}

  readonly getAvailableMethods = async (): Promise<readonly PaymentMethod[]> => this.methods;

  readonly show = (request: PaymentRequest): Promise<PaymentAnswer> => {
    this.requests.push(request);
    return new Promise((resolve) => {
      this.answer = resolve;
    });
  };

  get request(): PaymentRequest {
    const request = this.requests.at(-1);
    if (!request) throw new Error('No payment was asked for');
    return request;
  }

  /** The money has gone; nobody has been told yet. */
  readonly charge = () => this.takeMoney(this.request);

  /** The usual way: the sheet tells of the success at once, and closes a moment later. */
  async succeed(): Promise<void> {
    const result = await this.charge();
    this.request.config.onSuccess?.(result);
    this.close({ status: 'success', result });
  }

  close(answer: PaymentAnswer): void {
    this.answer(answer);
  }
}
