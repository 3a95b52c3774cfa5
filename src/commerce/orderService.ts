/** Sends orders, and keeps those of each card in the card's record, where the server writes, too. */
import { AppError } from '@/core/errors/appError';
import { Service, SYSTEM } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { Turns } from '@/core/util/turns';
import { type WidgetDataRepositoryService, WidgetDataType } from '@/data/repositories/widgetData';
import type { RemoteService } from '@/remote/service';
import type { CheckoutPayload, Order } from './orders';
import { type OrderPaymentType, OrderState } from './vocabulary';

interface OrderSources {
  readonly eventEmitter: EventBus;
  readonly personService: { getPerson(): { readonly id: string } | null };
  readonly remoteService: Pick<RemoteService, 'call'>;
  readonly widgetDataRepository: Pick<WidgetDataRepositoryService, 'findByKeyAndCardId' | 'save'>;
}

const key = WidgetDataType.ORDER;
const refuse = (code: string, message: string): AppError => new AppError({ code, message });

export class OrderService {
  private readonly turns = new Turns();

  constructor(private readonly sources: OrderSources) {}

  /** For what costs nothing, where nothing is ever paid. A lost answer is for the caller to look into: one try. */
  submitOrder(payload: CheckoutPayload): Promise<unknown> {
    return this.submit('order', payload, {});
  }

  /** For what costs nothing this time. */
  submitOrderPay(payload: CheckoutPayload): Promise<unknown> {
    return this.submit('orderPay', payload, { payments: [] });
  }

  /** The server may have written the same order already. */
  async keepOrder(cardId: string, order: Order): Promise<void> {
    await this.change(cardId, (orders) => [...orders.filter(({ id }) => id !== order.id), order]);
  }

  /** The oldest first; none for a card that nothing was ordered with. */
  async getOrdersForCard(cardId: string): Promise<readonly PlainObject[]> {
    try {
      const record = await this.sources.widgetDataRepository.findByKeyAndCardId(key, cardId);
      return objectsIn(getValue(record?.data, 'orders'));
    } catch (cause) {
      const message = 'Failed to get orders for card';
      throw new AppError({ code: Service.ORDER.ORDER_NOT_FOUND, message, cause });
    }
  }

  async getOrdersByStatus(cardId: string, status: OrderState): Promise<readonly PlainObject[]> {
    const orders = await this.getOrdersForCard(cardId);
    // One that is pending is not an order yet.
    return status === OrderState.PENDING ? [] : orders.filter(({ state }) => state === status);
  }

  getActiveOrders(cardId: string): Promise<readonly PlainObject[]> {
    return this.getOrdersByStatus(cardId, OrderState.ACTIVE);
  }

  getPaidOrders(cardId: string): Promise<readonly PlainObject[]> {
    return this.getOrdersByStatus(cardId, OrderState.PAID);
  }

  /** For an order that is paid already. */
  async createOrderWithPayment(
    masterId: string,
    personId: string,
    order: Order,
    payments: readonly PlainObject[],
    type: OrderPaymentType,
    options: PlainObject = {},
  ): Promise<void> {
    const body = { masterId, personId, order, payments, type, options };
    await this.sources.remoteService.call('CardMaster', 'orderCreateWithPayment', body);
  }

  async updateOrderStatusForCard(cardId: string, orderId: string, state: OrderState): Promise<PlainObject> {
    return this.changeOrder(cardId, orderId, { state });
  }

  async markOrderAsPaid(
    cardId: string,
    orderId: string,
    paymentMethod: string,
    transactionId: string,
  ): Promise<PlainObject> {
    const changes = { state: OrderState.PAID, paymentMethod, transactionId };
    const order = await this.changeOrder(cardId, orderId, changes);
    const { totalPrice } = order;
    this.sources.eventEmitter.emit<string>(
      Events.ORDER_PAID,
      { orderId, cardId, paymentMethod, transactionId, totalPrice },
      'OrderService',
    );
    return order;
  }

  private submit(call: 'order' | 'orderPay', payload: CheckoutPayload, more: PlainObject): Promise<unknown> {
    const { personId, type, order, options, idempotencyKey } = payload;
    const body = { masterId: order.masterId, personId, type, order, options, ...more };
    return this.sources.remoteService.call('Cards', call, body, { idempotencyKey });
  }

  private async changeOrder(cardId: string, orderId: string, changes: PlainObject): Promise<PlainObject> {
    const modifiedAt = new Date().toISOString();
    const orders = await this.change(cardId, (known) => {
      if (known.length === 0) throw refuse(Service.ORDER.ORDER_NOT_FOUND, 'No orders found for card');
      if (!known.some(({ id }) => id === orderId)) throw refuse(Service.ORDER.ORDER_NOT_FOUND, 'Order not found');
      return known.map((order) => (order.id === orderId ? { ...order, ...changes, modifiedAt } : order));
    });
    return orders.find(({ id }) => id === orderId) ?? {};
  }

  private change(cardId: string, edit: (orders: PlainObject[]) => PlainObject[]): Promise<PlainObject[]> {
    const personId = this.sources.personService.getPerson()?.id;
    if (!personId) throw refuse(SYSTEM.SYSTEM_ORDER_ERROR, 'No authenticated person');
    const { widgetDataRepository } = this.sources;
    return this.turns.take(cardId, async () => {
      const orders = edit([...(await this.getOrdersForCard(cardId))]);
      if (this.sources.personService.getPerson()?.id !== personId) {
        throw refuse(SYSTEM.SYSTEM_ORDER_ERROR, 'The person has left');
      }
      await widgetDataRepository.save({ key, cardId, data: { orders }, personId, visible: true });
      return orders;
    });
  }
}

/** The server's own id of an order; ours is what it is asked for with. */
export const orderIdOf = (reply: unknown): string | undefined => getText(reply, 'orderId');
