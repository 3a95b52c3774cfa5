/** Cards that begin with a code sent to the holder's phone. */
import { emitError } from '@/core/errors/report';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { CardState } from '@/data/records/cards/card';
import type { RemoteService } from '@/remote/service';
import { progressCardFlow } from '../flow/steps';
import type { CardRepositoryService } from '../records/cardRepository';
import { cardMissing, orCardFailure } from './failures';
import { syncNow } from './syncNow';

export class CardActivation {
  constructor(
    private readonly cardRepository: CardRepositoryService,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: RemoteService,
    private readonly session: AbortSignal,
  ) {}

  async request(id: string, mobile: string, locale: string): Promise<void> {
    await orCardFailure({ cardId: id, mobile }, () =>
      this.remoteService.call('Cards', 'requestActivate', { id, mobile, locale }),
    );
  }

  async activate(id: string, code: string, mobile: string, name: string): Promise<void> {
    try {
      await orCardFailure({ cardId: id }, async () => {
        await this.remoteService.call('Cards', 'activate', { id, code, mobile, name });
        await this.begin(id);
        await syncNow('Card');
      });
    } catch (cause) {
      if (!this.session.aborted) emitError(cause, 'card');
      throw cause;
    }
  }

  /** The server only notes that the card is active; the next step is the phone's to set. */
  private async begin(cardId: string): Promise<void> {
    const card = await this.cardRepository.findById(cardId);
    if (!card) throw cardMissing({ cardId });
    const activatedAt = new Date();
    const { flow } = card;
    const hasSteps = flow?.steps?.length && typeof flow.at === 'number';
    await this.cardRepository.update(cardId, {
      state: CardState.ACTIVE,
      activeTime: activatedAt,
      ...(hasSteps && { flow: progressCardFlow(flow) }),
    });
    const news = { cardId, activatedAt, source: EventSource.USER };
    this.eventEmitter.emit(Events.CARD_ACTIVATED, news, 'CardService');
  }
}
