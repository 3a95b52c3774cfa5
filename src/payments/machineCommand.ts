/** "machine": holds money for a vending machine or a fridge, which then opens and charges what is taken out. */
import { BaseActionCommand, type CommandHandler } from '@/actions/command/baseCommand';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { ActionObject, MachineAction } from '@/actions/vocabulary';
import { fromHold, toCheckoutPayload } from '@/commerce/orders';
import { FulfillmentStatus, FulfillmentType } from '@/commerce/vocabulary';
import { ACTION } from '@/core/errors/codes';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import type { SpotSessionManager } from '@/location/spots/sessions';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import type { PaymentMethod } from './methods';
import type { PaymentService } from './paymentService';
import type { PaymentSheet } from './paymentSheet';

interface MachineServices extends CommandServices {
  readonly paymentService: Pick<PaymentService, 'getAvailableMethods'>;
  readonly paymentSheet: Pick<PaymentSheet, 'show'>;
  readonly placeRepository: { findByMachineId(machineId: string): Promise<Pick<Place, 'id'> | null> };
  readonly spotSessionManager: Pick<SpotSessionManager, 'checkIn' | 'getActiveSession'>;
}

const log = logger('MachinePayActionCommand');
const texts = (data: PlainObject, name: string): string[] => (getField(data, name, 'list') ?? []).map(String);

export class MachinePayActionCommand extends BaseActionCommand<MachineServices> {
  readonly object = ActionObject.MACHINE;

  private readonly pay: CommandHandler = async (data, { context }) => {
    const [machineId, machineType, currency] = ['machineId', 'machineType', 'currency'].map((name) =>
      getText(data, name),
    );
    const masterIds = texts(data, 'cardMasterIds');
    const amount = getField(data, 'holdAmount', 'number') ?? 0;
    if (!machineId || !machineType || !currency || masterIds.length === 0 || !(amount > 0)) {
      return failed(ACTION.ACTION_VALIDATION_ERROR, 'Invalid machine pay data');
    }
    // A door must not open for a code that somebody has photographed.
    if (Date.parse(getText(data, 'endTime') ?? '') < Date.now())
      return failed('PAYLOAD_EXPIRED', 'QR code has expired');
    const { cardRepository, cardMasterService, personService, paymentService, paymentSheet } = this.services;
    const card = context.card ?? (await cardRepository.findByMasterIds(masterIds.slice(0, 1)))[0];
    const personId = personService.getPerson()?.id;
    if (!card || !personId) return failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Card context required');
    const { id: cardId, masterId } = card;
    const placeId = await this.findPlace(data, machineId);
    if (placeId) await this.checkIn(cardId, placeId, machineId, data);

    const types = texts(data, 'paymentMethods');
    const methods = await paymentService.getAvailableMethods({ cardId, placeId, personId, currency, types });
    const availableMethods = await this.acceptedOf(methods, masterIds, placeId);
    if (availableMethods.length === 0) {
      return failed(ACTION.ACTION_EXECUTION_FAILED, 'No compatible payment methods available for this machine');
    }
    const spot = getField(data, 'spot', 'object');
    const order = fromHold({
      ...{ masterId, personId, cardId, currency, amount, storeId: placeId },
      fulfillment: {
        type: FulfillmentType.VENDING,
        status: FulfillmentStatus.PENDING,
        destination: { machineId, placeId, name: getText(spot, 'name') ?? machineType } as object,
      },
    });
    const master = await cardMasterService.findById(masterId);
    const outcome = await paymentSheet.show({
      order: { mode: 'orderpay', payload: toCheckoutPayload({ order, cardId, capture: false, skipItems: true }) },
      context: {
        ...{ masterId, payerCardId: cardId, personId, placeId },
        brandName: master?.brand?.short || master?.name || '',
      },
      config: { availableMethods },
    });
    if (outcome.status !== 'success') {
      const isCancelled = outcome.status === 'cancelled';
      return failed(
        ACTION.ACTION_EXECUTION_FAILED,
        isCancelled ? 'User cancelled authorization' : 'Authorization failed',
      );
    }
    void showDialog({
      title: translate('machine.success.doorUnlocked'),
      message: translate('machine.success.takeWhatYouNeed'),
      buttons: [{ title: translate('buttons.ok') }],
    });
    return done({ action: MachineAction.PAY, machineId, machineType, cardId, authorized: true });
  };

  readonly handlers = { [MachineAction.PAY]: this.pay };

  private async findPlace(data: PlainObject, machineId: string): Promise<string | undefined> {
    const named = getText(data, 'spot.placeId');
    return named ?? (await this.services.placeRepository.findByMachineId(machineId))?.id ?? getText(data, 'storeId');
  }

  private async checkIn(cardId: string, placeId: string, resourceId: string, data: PlainObject): Promise<void> {
    const spot = { type: 'vending', position: [], ...getField(data, 'spot', 'object'), placeId, resourceId };
    const { success, errors } = await this.services.spotSessionManager.checkIn(spot, { cardId, fulfillments: [] });
    if (!success) log.warn('machine.checkin.failed', { placeId, reason: errors[0]?.message });
  }

  /** Balances only of the programs that the machine takes; cards only where the place is known, which holds them. */
  private async acceptedOf(
    methods: readonly PaymentMethod[],
    masterIds: readonly string[],
    placeId: string | undefined,
  ): Promise<PaymentMethod[]> {
    const cards = await this.services.cardRepository.findByMasterIds(masterIds);
    const cardIds = new Set(cards.map(({ id }) => id));
    return methods.filter(({ type, cardId }) => {
      if (cardId) return cardIds.has(cardId);
      return type !== 'voucher' && type !== 'manual' && (type !== 'card' || placeId !== undefined);
    });
  }
}
