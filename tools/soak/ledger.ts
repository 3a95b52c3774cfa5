/** What people did and were told, to be compared with what the server and the phones hold in the end. */
import { objectsIn } from '@/core/util/objects';
import { cents } from '../backend/money';
import { partOf, type Row } from '../backend/records';
import type { Backend } from '../backend/server';
import type { GiftCards } from './giftCards';
import { PAGE, type PhoneState, type Told } from './orders';

interface Deed {
  readonly subject: string;
  readonly text: string;
}

interface Answered {
  /** Every value that was written, the last one at the end. */
  readonly values: string[];
  /** Killed while writing, or left behind by a sign-out: then the last one needn't have arrived. */
  isSure: boolean;
}

interface Moved {
  readonly from: string;
  readonly to: string;
  readonly amount: number;
  told: Told;
}

export class Ledger {
  readonly bills = new Map<string, { told: Told }>();
  readonly topUps = new Map<string, { told: Told }>();
  /** By person and programme, what each try was told. */
  readonly memberships = new Map<string, Told[]>();
  /** By person, how many machines they have opened. */
  readonly doors = new Map<string, { yes: number; unsure: number }>();
  /** By the purchase that has opened a door, what was taken out, in cents. */
  readonly charged = new Map<string, number>();
  readonly transfers = new Map<number, Moved>();
  /** By what was laid into the bag for each. Others may be paid with it. */
  readonly orders = new Map<string, { readonly owner: string; told: Told }>();
  readonly gifts = new Map<string, { told: Told }>();
  readonly uses = new Map<string, { yes: number; unsure: number }>();
  /** By where it was written, on a card, in a page's document or among a person's addresses, and by the phone. */
  readonly answers = new Map<string, Answered>();
  private readonly story: Deed[] = [];

  constructor(
    private readonly backend: Backend,
    private readonly balances: ReadonlyMap<string, number>,
    private readonly usesAtFirst: number,
    /** Amounts in cents, as often as the server has moved them. */
    private readonly carriedOut: readonly number[],
    private readonly giftCards: GiftCards,
  ) {}

  /** Somebody has signed out of the phone and left behind what couldn't be sent, as they were told. */
  forgive(phone: string, unsent: number): void {
    for (const [key, known] of this.answers) if (key.endsWith(` ${phone}`)) known.isSure = false;
    for (const count of this.uses.values()) {
      const lost = Math.min(unsent, count.yes);
      count.yes -= lost;
      count.unsure += lost;
    }
  }

  note(subject: string, text: string): void {
    this.story.push({ subject, text: `${(performance.now() / 1000).toFixed(1)} s  ${text}` });
  }

  /** One line for each difference, and under it what happened to its subject. */
  differences(phones: ReadonlyMap<string, PhoneState>): string[] {
    const found = [
      ...this.money(),
      ...this.bought(),
      ...this.bags(phones),
      ...this.deeds(),
      ...this.written(),
      ...this.copies(phones),
      ...this.giftCards.differences(),
    ];
    return found.flatMap(([subject, difference]) => [
      difference,
      ...this.story.filter((deed) => deed.subject === subject).map(({ text }) => `    ${text}`),
    ]);
  }

  private row(model: string, id: string): Row {
    return this.backend.records.find(model, id)?.row ?? { id, _model: model };
  }

  private *money(): Generator<readonly [string, string]> {
    const purchases = this.backend.records.all('purchase').map(({ row }) => row);
    for (const [card, first] of this.balances) {
      const done = purchases.filter(({ status }) => status === 'completed');
      const paid = done
        .flatMap(({ id: purchase, parts }) =>
          objectsIn(parts)
            .filter(({ id }) => id === card)
            .map(({ amount }) => this.charged.get(purchase) ?? cents(Number(amount))),
        )
        .reduce((sum, amount) => sum + amount, 0);
      const added = done
        .filter(({ id, order }) => this.topUps.has(id) && partOf({ order }, 'order').cardId === card)
        .reduce((sum, { order }) => sum + cents(Number(partOf({ order }, 'order').totalPrice)), 0);
      const moved = [...this.transfers].reduce((sum, [amount, { from, to }]) => {
        const times = this.carriedOut.filter((one) => one === amount).length;
        return sum + times * amount * (Number(to === card) - Number(from === card));
      }, 0);
      const balance = cents(Number(partOf(this.row('card', card), 'storedValue').balance));
      const due = first - paid + moved + added;
      if (balance !== due) yield [card, `The server has ${balance} on ${card}, not ${due}`];
    }
    for (const [amount, { told }] of this.transfers) {
      const times = this.carriedOut.filter((one) => one === amount).length;
      if (times > 1 || (told !== 'unsure' && times !== Number(told === 'yes')))
        yield [`transfer ${amount}`, `${amount} cents were sent ${times} times, and the person was told "${told}"`];
    }
    for (const [id, { told }] of [...this.bills, ...this.topUps]) {
      const { status } = this.row('purchase', id);
      const isPaid = status === 'completed';
      if (told !== 'unsure' && isPaid !== (told === 'yes'))
        yield [id, `Bill ${id} is ${status}, and the person was told "${told}"`];
      if (status === 'pending') yield [id, `Bill ${id} is still open`];
    }
  }

  /** Who has paid for what: nobody twice for one thing, and nobody for what they don't know of. */
  private *bought(): Generator<readonly [string, string]> {
    const { records } = this.backend;
    const purchases = records.all('purchase').filter(({ row }) => row.status === 'completed');
    const known = new Set([...this.bills.keys(), ...this.topUps.keys()]);
    for (const { row, owner } of purchases) {
      const { id, type, order } = row;
      const { masterId } = partOf({ order }, 'order');
      const isKnown =
        type === 'card'
          ? this.memberships.has(`${owner} ${masterId}`)
          : type === 'machine'
            ? this.doors.has(String(owner))
            : type === 'product' || known.has(id);
      if (!isKnown) yield [id, `${owner} has paid for ${type} ${id}, and nobody has asked for it`];
    }
    for (const [key, told] of this.memberships) {
      const [person, program] = key.split(' ');
      const isOfProgram = ({ row, owner }: { row: Row; owner: string | null }) =>
        owner === person && (row.masterId ?? partOf(row, 'order').masterId) === program;
      const paid = purchases.filter(isOfProgram).length;
      const cards = records.all('card').filter((card) => isOfProgram(card) && !card.row.deletedAt).length;
      const isTold = told.includes('yes') ? paid === 1 : paid === 0 || told.includes('unsure');
      if (paid > 1 || cards !== paid || !isTold)
        yield [key, `${key} was paid ${paid} times for ${cards} cards, and the person was told "${told}"`];
    }
    for (const [person, { yes, unsure }] of this.doors) {
      const opened = purchases.filter(({ row, owner }) => owner === person && row.type === 'machine').length;
      if (opened < yes || opened > yes + unsure)
        yield [`${person} machines`, `${person} has opened ${yes} doors (${unsure} unsure), and pays for ${opened}`];
    }
  }

  private *bags(phones: ReadonlyMap<string, PhoneState>): Generator<readonly [string, string]> {
    const paid = this.backend.records
      .all('purchase')
      .flatMap(({ row }) => (row.status === 'completed' ? [JSON.stringify(row.order)] : []));
    for (const [thing, { owner, told }] of this.orders) {
      const times = paid.filter((order) => order.includes(`"${thing}"`)).length;
      const isInBag = phones.get(owner)?.bags.includes(thing) === true;
      const isRight = times <= 1 && !(times === 1 && isInBag) && (told !== 'yes' || times === 1);
      if (!isRight)
        yield [
          thing,
          `${thing} was paid ${times} times, ${isInBag ? 'lies' : 'is not'} in the bag, and the person was told "${told}"`,
        ];
    }
  }

  private *deeds(): Generator<readonly [string, string]> {
    for (const [id, { told }] of this.gifts) {
      const copies = this.backend.records
        .all('offer')
        .filter(
          ({ row }) =>
            !row.deletedAt &&
            objectsIn(this.row('offer', id).sharings).some((share) => share.id === partOf(row, 'sharer').sharingId),
        );
      if (copies.length > 1 || (told !== 'unsure' && copies.length !== Number(told === 'yes')))
        yield [id, `Gift ${id} arrived ${copies.length} times, and the giver was told "${told}"`];
    }
    for (const [id, { yes, unsure }] of this.uses) {
      const used = this.usesAtFirst - Number(partOf(this.row('offer', id), 'redemption').remain);
      if (used < yes || used > yes + unsure)
        yield [id, `Offer ${id} was used ${yes} times (${unsure} unsure), and counts ${used}`];
    }
  }

  private writtenOn(place: string, name: string): unknown {
    const address = objectsIn(this.row('person', place).addressList).find(({ id }) => id === name);
    const pages = this.backend.records.all('widgetdata').map(({ row }) => row);
    const page = pages.find(({ cardId, key }) => cardId === place && key === PAGE);
    return address?.city ?? (page ? partOf(page, 'data') : partOf(this.row('card', place), 'formData'))[name];
  }

  private *written(): Generator<readonly [string, string]> {
    for (const [key, { values, isSure }] of this.answers) {
      const [place = '', name = ''] = key.split(' ');
      const stored = this.writtenOn(place, name);
      if (isSure ? stored !== values.at(-1) : stored !== undefined && !values.includes(String(stored)))
        yield [key, `"${values.at(-1)}" was written on ${key}, and the server has "${stored}"`];
    }
  }

  private *copies(phones: ReadonlyMap<string, PhoneState>): Generator<readonly [string, string]> {
    for (const [phone, { cards, offers, unsent }] of phones) {
      const left = unsent.records + unsent.operations.length + unsent.orders;
      if (left > 0) yield [phone, `${phone} still has to send ${JSON.stringify(unsent)}`];
      for (const [id, { balance, answers }] of Object.entries(cards)) {
        const row = this.row('card', id);
        if (row.deletedAt) yield [id, `${phone} still has ${id}, which is deleted`];
        const there = partOf(row, 'storedValue').balance ?? null;
        if (balance !== there) yield [id, `${phone} shows ${balance} on ${id}, and the server has ${there}`];
        for (const [name, value] of Object.entries(partOf(row, 'formData'))) {
          if (JSON.stringify(answers[name]) !== JSON.stringify(value))
            yield [`${id} ${name}`, `${phone} has "${answers[name]}" for ${name} on ${id}, and the server "${value}"`];
        }
      }
      for (const [id, { state, remain }] of Object.entries(offers)) {
        const row = this.row('offer', id);
        const there = partOf(row, 'redemption').remain ?? null;
        // The phone begins by itself what is due.
        const isBegun = row.state === 'pending' && state === 'active';
        if ((state !== row.state && !isBegun) || remain !== there)
          yield [id, `${phone} has ${id} as ${state} with ${remain}, and the server as ${row.state} with ${there}`];
      }
    }
  }
}
