/**
 * Moves cards from state to state by the rules. A plain update asks none of them: the server's
 * own decisions arrive that way.
 */

import { Events } from '@/core/events/catalogue';
import { isOn, isOver } from '@/core/time/period';
import { generateShortId } from '@/core/util/ids';
import { type Card, CardState } from '@/data/records/cards/card';
import type { ValidationEntry } from '@/data/repositoryBase/errors';
import { ModelRepository } from '@/data/repositoryBase/modelRepository';
import type { Stored } from '@/platform/database/types';
import { CARD_CONSTANTS, CardError, CardOperation, rulesOf, validateBarcodeFormat } from './cardRules';

const { ERRORS } = CARD_CONSTANTS;
const DAY_MS = 86_400_000;

interface CardValidation {
  isValid: boolean;
  errors: ValidationEntry[];
  warnings: Array<{ field: string; message: string; code: string; suggestion: string }>;
}

interface CardMetrics {
  usageCount: number;
  totalTransactions: number;
  totalValue: number;
  averageTransactionValue: number;
  activeDays: number;
  engagementScore: number;
}

interface CardTransaction {
  amount: number;
  currency: string;
  metadata?: Record<string, unknown>;
  timestamp?: Date;
}
type CardTransactionResult =
  | (CardTransaction & { success: true; transactionId: string; timestamp: Date })
  | { success: false; timestamp: Date; error: string };

const validation = (errors: ValidationEntry[], warnings: CardValidation['warnings'] = []): CardValidation => ({
  isValid: errors.length === 0,
  errors,
  warnings,
});

const missing = (cardId: string): CardValidation =>
  validation([{ field: 'cardId', message: 'Card not found', code: ERRORS.NOT_FOUND, value: cardId }]);

const reasonsOf = ({ errors }: CardValidation): string => errors.map(({ message }) => message).join(', ');

export abstract class CardOperations extends ModelRepository<Card> {
  async validateStateTransition(cardId: string, target: CardState): Promise<CardValidation> {
    this.validateId(cardId);
    return this.inWords('Failed to validate state transition', ERRORS.INVALID_STATE_TRANSITION, async () => {
      const card = await this.findById(cardId);
      if (!card) return missing(cardId);
      const message = `Invalid transition from ${card.state} to ${target}`;
      const isAllowed = rulesOf(card.state).next.includes(target);
      const isEarly = target === CardState.EXPIRED && card.endTime !== null && !isOver(card.endTime);
      return validation(
        isAllowed ? [] : [{ field: 'state', message, code: 'INVALID_TRANSITION', value: target }],
        isEarly
          ? [
              {
                field: 'endTime',
                message: 'Card is being expired before its natural expiration date',
                code: 'EARLY_EXPIRATION',
                suggestion: 'Consider cancelling instead of expiring',
              },
            ]
          : [],
      );
    });
  }

  async transitionCardState(cardId: string, target: CardState, reason?: string): Promise<void> {
    const { state: oldState } = await this.requireCard(cardId);
    const result = await this.validateStateTransition(cardId, target);
    if (!result.isValid) {
      throw new CardError(`Invalid state transition: ${reasonsOf(result)}`, ERRORS.INVALID_STATE_TRANSITION);
    }
    await this.update(cardId, { state: target });
    this.emitEvent(Events.CARD_STATE_CHANGED, { cardId, oldState, newState: target, reason });
  }

  async activateCard(cardId: string, { activatedAt = new Date() }: { activatedAt?: Date } = {}): Promise<void> {
    this.validateId(cardId);
    await this.inWords('Failed to activate card', ERRORS.ACTIVATION_FAILED, async () => {
      const { state } = await this.requireCard(cardId);
      if (state !== CardState.PENDING) {
        throw new CardError(`Cannot activate card in ${state} state`, ERRORS.ACTIVATION_FAILED);
      }
      await this.transitionCardState(cardId, CardState.ACTIVE, 'Card activated');
      await this.update(cardId, { activeTime: activatedAt });
      this.emitEvent(Events.CARD_ACTIVATED, { cardId, activatedAt });
    });
  }

  /** There is no state between active and cancelled. */
  async suspendCard(cardId: string, reason?: string): Promise<void> {
    this.validateId(cardId);
    await this.inWords('Failed to suspend card', ERRORS.SUSPENSION_FAILED, async () => {
      const { state } = await this.requireCard(cardId);
      if (state !== CardState.ACTIVE) {
        throw new CardError(`Cannot suspend card in ${state} state`, ERRORS.SUSPENSION_FAILED);
      }
      const suspendedAt = new Date();
      await this.transitionCardState(cardId, CardState.CANCELLED, reason);
      this.emitEvent(Events.CARD_SUSPENDED, { cardId, suspendedAt, reason });
    });
  }

  async validateCardOperation(cardId: string, operation: CardOperation): Promise<CardValidation> {
    this.validateId(cardId);
    return this.inWords('Failed to validate card operation', ERRORS.OPERATION_NOT_ALLOWED, async () => {
      const card = await this.findById(cardId);
      return card ? validation(faultsOf(card, operation)) : missing(cardId);
    });
  }

  async checkCardEligibility(cardId: string, { operation }: { operation: CardOperation }): Promise<boolean> {
    this.validateId(cardId);
    return this.inWords('Failed to check card eligibility', ERRORS.ELIGIBILITY_CHECK_FAILED, async () => {
      const card = await this.findById(cardId);
      if (card?.state !== CardState.ACTIVE || !isOn(card)) return false;
      return faultsOf(card, operation).length === 0;
    });
  }

  /** What the phone itself can tell; the figures of payments are the server's. */
  async calculateCardMetrics(cardId: string): Promise<CardMetrics> {
    this.validateId(cardId);
    return this.inWords('Failed to calculate card metrics', ERRORS.METRICS_CALCULATION_FAILED, async () => {
      const { activeTime, state } = await this.requireCard(cardId);
      const activeDays = activeTime ? Math.max(0, Math.floor((Date.now() - activeTime.getTime()) / DAY_MS)) : 0;
      const engagementScore = state === CardState.ACTIVE ? Math.min(100, activeDays * 2) : 0;
      const unused = { usageCount: 0, totalTransactions: 0, totalValue: 0, averageTransactionValue: 0 };
      return { ...unused, activeDays, engagementScore };
    });
  }

  /** Notes that the card was used. No money moves here. */
  async processCardTransaction(cardId: string, transaction: CardTransaction): Promise<CardTransactionResult> {
    this.validateId(cardId);
    return this.inWords('Failed to process card transaction', ERRORS.TRANSACTION_FAILED, async () => {
      await this.requireCard(cardId);
      const timestamp = new Date();
      if (!(await this.checkCardEligibility(cardId, { operation: CardOperation.TRANSACTION }))) {
        return { success: false, timestamp, error: 'Card not eligible for transaction' };
      }
      await this.update(cardId, { modifiedAt: timestamp });
      return {
        success: true,
        transactionId: `txn_${timestamp.getTime()}_${generateShortId()}`,
        timestamp,
        ...transaction,
      };
    });
  }

  private async requireCard(cardId: string): Promise<Stored<Card>> {
    const card = await this.findById(cardId);
    if (!card) throw new CardError('Card not found', ERRORS.NOT_FOUND);
    return card;
  }

  /** Gives a failure the words of its operation, unless it has the words of a card already. */
  private async inWords<R>(message: string, code: string, work: () => Promise<R>): Promise<R> {
    try {
      return await work();
    } catch (cause) {
      throw cause instanceof CardError ? cause : new CardError(message, code, cause);
    }
  }
}

function faultsOf({ state, endTime, barcode, barcodeType }: Card, operation: CardOperation): ValidationEntry[] {
  const isTransaction = operation === CardOperation.TRANSACTION;
  const message = `Operation ${operation} not allowed for card in ${state} state`;
  const faults: Array<[isFault: boolean, fault: ValidationEntry]> = [
    [
      !rulesOf(state).operations.includes(operation),
      { field: 'operation', message, code: 'OPERATION_NOT_ALLOWED', value: operation },
    ],
    [
      isTransaction && isOver(endTime),
      {
        field: 'endTime',
        message: 'Cannot perform transactions on expired card',
        code: 'CARD_EXPIRED',
        value: endTime,
      },
    ],
    [
      isTransaction && Boolean(barcode) && !validateBarcodeFormat(barcode, barcodeType),
      { field: 'barcode', message: 'Invalid barcode format', code: 'INVALID_BARCODE', value: barcode },
    ],
  ];
  return faults.flatMap(([isFault, fault]) => (isFault ? fault : []));
}
