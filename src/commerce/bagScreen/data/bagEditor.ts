/**
 * Changes to the lines of the bag on screen. What the person wants counts at once and is written as fast as it
 * goes; whoever closes the bag or orders waits for the last write.
 */
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { feel } from '@/core/events/feel';
import { logger } from '@/core/log/logger';
import { delay, oneAtATime } from '@/core/util/timing';
import { showErrorToast } from '@/shared/ui/overlays/toasts';
import type { Bag } from '../../bag';
import type { BagItem } from '../../bagRecord';
import type { BagService } from '../../bagService';
import { configureProduct } from '../../configurator/configureProduct';
import { findAffectedValues } from './availability';

const log = logger('BagItemOperations');
/** Ten quick taps are one write. */
const BETWEEN_TAPS_MS = 150;

export type Wanted = ReadonlyMap<string, number>;

interface Screen {
  readonly refresh: () => Promise<void>;
  /** How many of each line the person wants, as far as the bag doesn't say so yet. */
  readonly onWanted: (wanted: Wanted) => void;
  /** Until something else is taken out, or it is back. */
  readonly onRemoved: (removed: RemovedItem | undefined) => void;
}

export interface RemovedItem {
  readonly id: string;
  readonly title: string;
  /** The bag with it. */
  readonly before: Bag;
}

export class BagEditor {
  private wanted: Wanted = new Map();
  private writing: Promise<void> = Promise.resolve();

  constructor(
    private readonly bags: BagService,
    private readonly cardId: string,
    private readonly bagName: string,
    private readonly screen: Screen,
  ) {}

  readonly setQuantity = (itemId: string, quantity: number): void => {
    this.want(new Map([...this.wanted, [itemId, quantity]]));
    this.writing = this.write();
  };

  /** Fails when the line stays. */
  readonly remove = async (itemId: string): Promise<void> => {
    this.forget(itemId, this.wanted.get(itemId));
    await this.settled();
    const before = await this.bags.getBagByName(this.cardId, this.bagName);
    await this.attempt('A line stays in the bag', () => this.bags.removeItem(this.cardId, this.bagName, itemId));
    const item = before?.items.find(({ id }) => id === itemId);
    this.screen.onRemoved(before && item ? { id: itemId, title: item.title, before } : undefined);
  };

  readonly putBack = async ({ id, before }: RemovedItem): Promise<void> => {
    const restore = () => this.bags.restoreItem(this.cardId, this.bagName, id, before);
    await this.attempt('A line stays out of the bag', restore).then(
      () => this.screen.onRemoved(undefined),
      () => undefined,
    );
  };

  /** As it is on screen, where the shop's shortages are marked. */
  readonly configure = async (item: BagItem): Promise<void> => {
    await this.settled();
    const bag = await this.bags.getBagByName(this.cardId, this.bagName);
    const { soldOut, low } = findAffectedValues(item);
    const source = bag?.items.find(({ id }) => id === item.id);
    if (!bag || !source) return;
    const choices = await configureProduct(
      { ...item, quantity: source.quantity },
      { bag, isEditMode: true, stockFocusIds: [...soldOut, ...low], source },
    ).catch((cause: unknown) => this.tellOfFailure('The choices of a line can’t be shown', cause));
    if (!choices) return;
    const change = () => this.bags.configureItem(this.cardId, this.bagName, item.id, choices);
    await this.attempt('A line keeps its choices', change).catch(() => undefined);
  };

  /** Resolves when everything that the person has done is written, or refused. */
  settled(): Promise<void> {
    return this.writing;
  }

  private readonly write = oneAtATime(async () => {
    await delay(BETWEEN_TAPS_MS);
    const wishes = [...this.wanted];
    for (const [itemId, quantity] of wishes) {
      const write = () => this.bags.updateItemQuantity(this.cardId, this.bagName, itemId, quantity);
      await this.attempt('A quantity stays as it was', write, false).catch(() => undefined);
    }
    await this.screen.refresh();
    for (const [itemId, quantity] of wishes) this.forget(itemId, quantity);
  });

  private async attempt(failure: string, work: () => Promise<unknown>, isShown = true): Promise<void> {
    try {
      await work();
      feel('impactLight');
    } catch (cause) {
      this.tellOfFailure(failure, cause);
      throw cause;
    } finally {
      if (isShown) await this.screen.refresh();
    }
  }

  private tellOfFailure(failure: string, cause: unknown): undefined {
    log.warn(failure, { cardId: this.cardId }, cause);
    feel('notificationError');
    void showErrorToast(errMessage(toAppError(cause)), { tag: 'bag-editor-error' });
  }

  /** Unless the person wants something else by now. */
  private forget(itemId: string, quantity: number | undefined): void {
    if (this.wanted.get(itemId) === quantity) this.want(new Map([...this.wanted].filter(([id]) => id !== itemId)));
  }

  private want(wanted: Wanted): void {
    this.wanted = wanted;
    this.screen.onWanted(wanted);
  }
}
