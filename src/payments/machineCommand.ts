/** "machine": holds money for a vending machine or a fridge, which then opens and charges what is taken out. */

import type { CommandRun } from '@/actions/command/baseCommand';
import { scopeMethodsToCardMasters } from '@/actions/command/commandContext';
import { currencyIn } from '@/actions/command/currency';
import {
  asWritten,
  type CommandData,
  flagIn,
  memberIn,
  namesIn,
  numberIn,
  recordIn,
  sealed,
  textIn,
} from '@/actions/command/data';
import { done, failed } from '@/actions/command/results';
import type { CommandServices } from '@/actions/command/services';
import { SheetActionCommand } from '@/actions/command/sheetCommand';
import { askIfThere, spotIn } from '@/actions/command/spot';
import { verbOn } from '@/actions/command/verb';
import type { CommandResult } from '@/actions/types';
import { ActionObject, MachineAction } from '@/actions/vocabulary';
import type { Through } from '@/commerce/through';
import { ACTION, Service } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import { isOver } from '@/core/time/period';
import { readTime } from '@/core/time/readTime';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { SpotSessionManager } from '@/location/spots/sessions';
import { CheckinMethodType } from '@/location/spots/types';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import type { SettingsService } from '@/settings/service/settingsService';
import { findHolding, type HoldOutcome, type HoldRequest } from './machine/request';
import type { PaymentMethod } from './methods';
import type { PaymentService } from './paymentService';
import type { PaymentSheet } from './paymentSheet';
import { toBalanceMethod } from './service/listing';

interface MachineServices extends CommandServices {
  readonly paymentService: Pick<PaymentService, 'getAvailableMethods'>;
  readonly paymentSheet: Pick<PaymentSheet, 'hold'>;
  readonly settingsService: Pick<SettingsService, 'getUser'>;
  readonly spotSessionManager: CommandServices['spotSessionManager'] & Pick<SpotSessionManager, 'checkIn'>;
}

const log = logger('MachinePayActionCommand');

/** They can hold an amount without taking it. */
const HOLDING: ReadonlySet<string> = new Set([
  PaymentMethodType.CARD,
  PaymentMethodType.APPLEPAY,
  PaymentMethodType.GOOGLEPAY,
  PaymentMethodType.STOREDVALUE,
]);

const REASONS: Readonly<Record<Exclude<HoldOutcome, 'opened'>, string>> = {
  cancelled: 'User cancelled authorization',
  topUp: 'top_up_required',
};

export class MachinePayActionCommand extends SheetActionCommand<MachineServices> {
  readonly object = ActionObject.MACHINE;
  protected override readonly verbTable = () => import('./machineVerbs');

  private readonly pay = async (data: CommandData, run: CommandRun, card?: Card): Promise<CommandResult> => {
    const [machineId, machineType] = ['machineId', 'machineType'].map((name) => textIn(data, name));
    const currency = currencyIn(data, 'currency', run.context.cardMaster);
    const masterIds = namesIn(data, 'cardMasterIds');
    const amount = memberIn(data, 'holdAmount') === undefined ? 0 : (numberIn(data, 'holdAmount') ?? Number.NaN);
    if (!machineId || !machineType || !currency || masterIds.length === 0 || !(amount >= 0)) {
      return failed(ACTION.ACTION_VALIDATION_ERROR, 'Invalid machine pay data');
    }
    // A door must not open for a code that somebody has photographed.
    if (isOver(readTime(memberIn(data, 'endTime')))) return failed('PAYLOAD_EXPIRED', 'QR code has expired');
    const { cardMasterService, personService, paymentSheet } = this.services;
    const personId = personService.getPerson()?.id;
    if (!card || !personId) return failed(ACTION.ACTION_CONTEXT_REQUIRED, 'Card context required');
    const known = await this.services.placeRepository.findByMachineId(machineId);
    const placeId = known?.id ?? textIn(data, 'spot.placeId') ?? textIn(data, 'storeId');
    if (placeId) await this.checkIn(card.id, placeId, machineId, data);

    const master = await cardMasterService.findById(card.masterId);
    const methods = await this.findMethods({ data, card, master, masterIds, currency, placeId, personId });
    if (methods.length === 0) {
      return failed(ACTION.ACTION_EXECUTION_FAILED, 'No compatible payment methods available for this machine');
    }
    const ready = methods.filter(({ requiresSetup }) => !requiresSetup);
    const hasBalancesOnly = ready.length > 0 && ready.every(({ type }) => type === PaymentMethodType.STOREDVALUE);
    const biometric = flagIn(data, 'options.biometric');
    // Nobody but the product can leave out the tap, and only while the person stands before the machine.
    const isLeftOut = biometric === false && (await run.admit('scanned')) && (await run.admit('brandItself'));
    const isAsked = biometric || this.services.settingsService.getUser('bioAuth') !== false;
    const isFast = isLeftOut && hasBalancesOnly;
    // Where nobody chooses, the card that pays is the one that is named and booked.
    const holding = isFast ? findHolding(ready, amount) : undefined;
    const payer = (holding?.cardId && (await this.services.cardRepository.findById(holding.cardId))) || card;
    const { brand, name } = (payer === card ? master : await cardMasterService.findById(payer.masterId)) ?? {};
    const request: HoldRequest = {
      machine: {
        id: machineId,
        isKnown: Boolean(known),
        type: machineType,
        provider: textIn(data, 'provider'),
        spot: spotIn(data),
      },
      amount,
      currency,
      personId,
      placeId,
      isFast,
      methods: holding ? [holding] : methods,
      cardId: payer.id,
      masterId: payer.masterId,
      payee: brand?.short || name || undefined,
      mustConfirm: !isLeftOut && isAsked,
      through: asWritten(recordIn(data, 'options.through')) as Through | undefined,
      saveMethod: flagIn(data, 'options.saveMethod') || undefined,
    };
    const outcome = await paymentSheet.hold(request);
    // By this code nobody tells people what they have done themselves.
    if (outcome !== 'opened') return failed(Service.PAYMENT.PAYMENT_CANCELED, REASONS[outcome]);
    const fast = isFast && { fastTrack: true };
    return done({ action: MachineAction.PAY, machineId, machineType, cardId: payer.id, authorized: true, ...fast });
  };

  /** Where the machine stands, and not where whoever has written the link says that it does. */
  private readonly askIfThere = async (data: CommandData, _run: CommandRun, card?: Card) => {
    const place = await this.services.placeRepository.findByMachineId(textIn(data, 'machineId') ?? '');
    return askIfThere(sealed({ placeId: place?.id }), card, this.services);
  };

  readonly handlers = {
    [MachineAction.PAY]: verbOn(async (_data, { context }) => context.card, this.pay, this.askIfThere),
  };

  private async checkIn(cardId: string, placeId: string, resourceId: string, data: CommandData): Promise<void> {
    const spot = { type: 'vending', position: [], ...spotIn(data), placeId, resourceId };
    const { spotSessionManager } = this.services;
    const options = { cardId, fulfillments: [], admittedMasterIds: namesIn(data, 'cardMasterIds') };
    const { success, errors } = await spotSessionManager.checkIn(spot, options, CheckinMethodType.NFC);
    if (!success) log.warn('machine.checkin.failed', { placeId, reason: errors[0]?.message });
  }

  /**
   * Balances of the programs that the machine takes first, in its own order; cards only where the place is known,
   * which holds them. Somebody with an empty balance is shown it: they can top it up.
   */
  private async findMethods({ data, card, master, masterIds, placeId, ...query }: MethodQuery) {
    const types = namesIn(data, 'paymentMethods');
    const { paymentService } = this.services;
    const listed = await paymentService.getAvailableMethods({ cardId: card.id, placeId, types, ...query });
    const canHold = ({ type, cardId }: PaymentMethod): boolean => {
      if (cardId) return type === PaymentMethodType.STOREDVALUE;
      return HOLDING.has(type) && (type !== PaymentMethodType.CARD || placeId !== undefined);
    };
    const methods = (await scopeMethodsToCardMasters(listed, masterIds, this.services)).scoped.filter(canHold);
    const mayBeBalance = types.length === 0 || types.includes(PaymentMethodType.STOREDVALUE);
    const own = card.storedValue?.currency ?? master?.storedValue?.currency;
    if (methods.length > 0 || !mayBeBalance || own?.code !== query.currency) return methods;
    return [toBalanceMethod(card, master ?? null, {})];
  }
}

interface MethodQuery {
  readonly data: CommandData;
  readonly card: Card;
  readonly master: CardMaster | null | undefined;
  readonly masterIds: readonly string[];
  readonly currency: string;
  readonly placeId: string | undefined;
  readonly personId: string;
}
