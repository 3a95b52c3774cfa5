import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { call } from '@/remote/service';

interface IssuedCard {
  readonly cardId: string;
  readonly profile: PlainObject;
  readonly options: PlainObject;
}

/** Registers cards with their brands, also before there is a card service. */
export const createCardRegistrationProvider = (eventEmitter: EventBus) => ({
  async registerCard({ cardId: id, profile, options }: IssuedCard): Promise<unknown> {
    const reply = await call('Cards', 'registerIssued', { id, profile, options });
    // Other rows, of a welcome gift for example, may stand before it.
    const card = objectsIn(getValue(reply, 'sync')).find(({ _model }) => String(_model).toLowerCase() === 'card');
    if (!card) return reply;
    const [cardId = id, masterId = '', personId = ''] = ['id', 'masterId', 'personId'].map((name) =>
      getText(card, name),
    );
    const news = { cardId, masterId, personId, state: getText(card, 'state'), source: EventSource.API };
    eventEmitter.emit(Events.CARD_REGISTER, news);
    return reply;
  },
});
