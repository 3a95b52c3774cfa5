/** Cards with money on them that go from hand to hand. Wherever one is, its money is there, once. */
import { cents } from '../backend/money';
import { partOf, type Row } from '../backend/records';
import type { Backend } from '../backend/server';
import { masterId } from '../backend/world/cardMasters';
import { worldId } from '../backend/world/ids';
import { cardId, type PersonKey, personId } from '../backend/world/people';
import type { Told } from './orders';

const WORTH = 3;
const EACH = 15;

const idOf = (person: PersonKey, index: number): string => worldId('card', 'soak', person, String(index));
const isTaken = (card: Row): boolean => !partOf(card, 'sharer').sharingId || Boolean(partOf(card, 'when').accepted);

/** What a person can do with one now. */
export type Chance = 'give' | 'takeBack' | 'answer';

export class GiftCards {
  private readonly originals: readonly string[];
  /** Those that somebody has deleted, or may have. */
  private readonly unwanted = new Set<string>();
  private readonly answers = new Map<string, 'accepted' | 'declined'>();

  constructor(
    private readonly backend: Backend,
    people: readonly PersonKey[],
  ) {
    const { records } = backend;
    const when = { issued: new Date().toISOString(), paid: new Date().toISOString() };
    this.originals = people.flatMap((person) => {
      const pattern = records.find('card', cardId('mira', 'pixelyard'))?.row;
      return Array.from({ length: EACH }, (_, index) => {
        const id = idOf(person, index);
        const storedValue = { balance: WORTH, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
        const own = {
          id,
          _model: 'card',
          personId: personId(person),
          masterId: masterId('pixelyard'),
          when,
          storedValue,
        };
        records.put({ ...pattern, ...own }, personId(person));
        return id;
      });
    });
  }

  find(person: PersonKey, chance: Chance): readonly string[] {
    const own = this.backend.records.live('card', personId(person)).filter((card) => this.rootOf(card));
    const fits = (card: Row) =>
      isTaken(card) ? card.state === (chance === 'give' ? 'active' : 'transferring') : chance === 'answer';
    return own
      .filter((card) => (chance === 'answer' ? !isTaken(card) : isTaken(card)) && fits(card))
      .map(({ id }) => id);
  }

  note(id: string, told: Told, outcome: unknown): void {
    if (outcome === 'deleted' ? told !== 'no' : told === 'unsure') this.unwanted.add(id);
    if (told === 'yes' && (outcome === 'accepted' || outcome === 'declined')) this.answers.set(id, outcome);
  }

  /** The card that was bought; nothing for one that is none of these. */
  private rootOf(card: Row): string | undefined {
    if (this.originals.includes(card.id)) return card.id;
    const source = this.backend.records.find('card', String(partOf(card, 'sharer').originId))?.row;
    return source && this.rootOf(source);
  }

  *differences(): Generator<readonly [string, string]> {
    const cards = this.backend.records.all('card').map(({ row }) => row);
    const families = new Map(this.originals.map((id) => [id, [] as Row[]]));
    for (const card of cards) families.get(this.rootOf(card) ?? '')?.push(card);
    for (const [id, family] of families) {
      const purses = family
        .filter(isTaken)
        .map((card) => ({ card, money: cents(partOf(card, 'storedValue').balance) }));
      const sum = purses.reduce((total, { money }) => total + money, 0);
      if (sum !== WORTH * 100) yield [id, `Of gift card ${id} there are ${sum} cents, not ${WORTH * 100}`];
      for (const { card, money } of purses)
        if (card.deletedAt && money > 0 && !this.unwanted.has(card.id))
          yield [card.id, `${card.id} is gone with ${money} cents, and nobody has deleted it`];
    }
    for (const [id, answer] of this.answers) {
      const card = this.backend.records.find('card', id)?.row;
      const isAccepted = Boolean(card && partOf(card, 'when').accepted);
      if (isAccepted !== (answer === 'accepted')) yield [id, `${id} was ${answer}, and the server has it otherwise`];
    }
  }
}
