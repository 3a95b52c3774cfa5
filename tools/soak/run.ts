/**
 * npm run soak -- [seed] [steps] [minutes]: people pay, send, give, use and write at random, on phones that are killed
 * and signed out, with a server that is slow, fails and loses answers. In the end what they were told, what their
 * phones hold and what the server holds has to be the same, to the cent. A seed tells the same story again as far as
 * the timing of the replies lets it.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { generateId } from '@/core/util/ids';
import type { PlainObject } from '@/core/util/objects';
import type { Handler } from '../backend/call';
import { obeyMachine } from '../backend/calls/commerce/machines';
import type { Fault } from '../backend/http/faults';
import { cents } from '../backend/money';
import { type Backend, startBackend } from '../backend/server';
import { masterId } from '../backend/world/cardMasters';
import { worldId } from '../backend/world/ids';
import { MACHINES } from '../backend/world/machines';
import { cardId, mobileOf, type PersonKey, personId } from '../backend/world/people';
import { voucherRow } from '../backend/world/voucher';
import { bundlePhone } from './bundle';
import { type Chance, GiftCards } from './giftCards';
import { Ledger } from './ledger';
import type { Answer, PhoneState, Told } from './orders';
import { Phone } from './phones';

const [seed = (Date.now() % 100_000) + 1, steps = 2000, minutes = 10] = process.argv.slice(2).map(Number);

const PEOPLE = ['mira', 'noor', 'lina'] as const satisfies readonly PersonKey[];
type Somebody = (typeof PEOPLE)[number];
/** Mira and Noor have two phones each; the last one goes from hand to hand. */
const PHONES: ReadonlyArray<readonly [name: string, person: Somebody]> = [
  ['mira 1', 'mira'],
  ['mira 2', 'mira'],
  ['noor 1', 'noor'],
  ['lina 1', 'lina'],
  ['shared', 'noor'],
];
const FIRST_BALANCE = 5000;
const USES = 10_000;
const GIFTS = 60;
const THINGS = 300;

let state = seed;
/** The same numbers for the same seed, from 0 to 1. */
function random(): number {
  state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
  return state / 2 ** 32;
}
const pick = <Value>(values: readonly Value[]): Value => values[Math.floor(random() * values.length)] as Value;
const chance = (share: number): boolean => random() < share;

const shop = (person: Somebody): string => cardId(person, 'morrowbean');
const purse = (person: Somebody): string => cardId(person, 'cinevane');
const pass = (person: Somebody): string => worldId('offer', 'soak', person);
const gift = (person: Somebody, index: number): string => worldId('offer', 'soak', person, String(index));

/** What each person may join once, on whichever phone. */
const CLUBS = 40;
const CLUB_PRICE = 6;
const club = (index: number): string => worldId('cardmaster', 'club', String(index));
const HELD = 10;

const thing = (index: number): string => `thing-${index}`;

/** Everybody has money, an offer that can be used for ever, and something to give away. */
function furnish({ records, url }: Backend): void {
  records.put(
    { id: worldId('settings', 'APIs'), _model: 'settings', kind: 'APIs', data: { host: { orvik: url } } },
    null,
  );
  const beans = records.all('product').find(({ row }) => row.sku === 'huila')?.row;
  for (let index = 1; beans && index <= THINGS; index += 1) {
    const sku = thing(index);
    records.put({ ...beans, id: worldId('product', sku), sku, variantId: sku, title: sku, inventory: 1000 }, null);
  }
  const museum = records.find('cardmaster', masterId('lanternhall'))?.row;
  const pricings = [{ name: 'join', title: 'Club', sku: 'club', unitPrice: CLUB_PRICE, currency: 'SGD' }];
  for (let index = 0; museum && index < CLUBS; index += 1)
    records.put({ ...museum, id: club(index), name: `Club ${index}`, commerce: { pricings } }, null);
  for (const id of Object.keys(MACHINES)) records.put({ id, _model: 'machine', state: 'ready' }, null);
  const now = Date.now();
  for (const person of PEOPLE) {
    const owner = personId(person);
    const storedValue = { balance: FIRST_BALANCE, currency: { code: 'SGD', symbol: 'S$', precision: 2 } };
    records.put({ id: purse(person), _model: 'card', storedValue }, owner);
    const voucher = {
      masterId: 'soak',
      merchantId: worldId('merchant', 'morrowbean'),
      brand: 'Morrowbean',
      personId: owner,
      cardId: shop(person),
      image: '',
      description: '',
      issuedAt: now,
      startsAt: now,
      endsAt: now + 9e8,
    };
    const redemption = { limit: USES, remain: USES, multiple: true, channels: ['store'] };
    records.put({ ...voucherRow({ ...voucher, id: pass(person), kind: 'action', title: 'Pass' }), redemption }, owner);
    for (let index = 0; index < GIFTS; index += 1)
      records.put(voucherRow({ ...voucher, id: gift(person, index), kind: 'voucher', title: `Gift ${index}` }), owner);
  }
}

const CALLS = [
  '',
  'Sync',
  'Sync.sync.card',
  'Cards',
  'Cards.pay',
  'Cards.paySend',
  'Cards.shareToMany',
  'Cards.accept',
  'Cards.decline',
  'Offer',
  'Offer.share',
  'Card.order',
];
const faultOf = (): Fault =>
  pick<Fault>([
    { kind: 'delay', ms: Math.floor(random() * 400), when: pick(['before', 'after'] as const) },
    { kind: 'drop', when: 'before' },
    { kind: 'drop', when: 'after' },
    { kind: 'drop', when: 'after' },
    { kind: 'status', status: 500 },
    { kind: 'status', status: 503, retryAfterSeconds: 0 },
    { kind: 'brokenJson' },
  ]);

function disturb({ faults, tokens }: Backend): void {
  if (chance(0.25)) faults.add({ call: pick(CALLS), times: 1 + Math.floor(random() * 3), fault: faultOf() });
  // It is down for a while.
  if (chance(0.01)) faults.add({ call: pick(['', 'Sync']), times: 30, fault: { kind: 'status', status: 500 } });
  if (chance(0.005)) tokens.expireAll();
}

class Story {
  private readonly counts = new Map<string, number>();
  private gifts = 0;
  private values = 0;

  constructor(
    private readonly backend: Backend,
    readonly phones: readonly Phone[],
    private readonly ledger: Ledger,
    private readonly giftCards: GiftCards,
  ) {}

  get summary(): string {
    return [...this.counts]
      .sort()
      .map(([deed, count]) => `${deed} ${count}`)
      .join(', ');
  }

  async signIn(phone: Phone): Promise<void> {
    const id = personId(phone.person);
    await this.order(phone, 'signIn', { personId: id, token: this.backend.signIn(id) });
  }

  private readonly deeds: ReadonlyArray<readonly [weight: number, deed: (phone: Phone) => Promise<unknown>]> = [
    [50, (phone) => this.write(phone)],
    [40, (phone) => this.use(phone)],
    [25, (phone) => this.pay(phone)],
    [25, (phone) => this.orderBag(phone)],
    [30, (phone) => this.send(phone)],
    [15, (phone) => this.topUp(phone)],
    [15, (phone) => this.join(phone)],
    [15, (phone) => this.openMachine(phone)],
    [12, (phone) => this.give(phone)],
    [20, (phone) => this.passOn(phone)],
    [20, (phone) => this.order(phone, 'sync')],
    [6, (phone) => this.restart(phone)],
    [3, (phone) => this.leave(phone)],
  ];

  private readonly deck = this.deeds.flatMap(([weight, deed]) => Array.from({ length: weight }, () => deed));

  async step(phone: Phone): Promise<void> {
    disturb(this.backend);
    const deed = pick(this.deck);
    // Now and then the battery dies in the middle.
    const cut = chance(0.02) && wait(random() * 150).then(() => phone.kill());
    await deed(phone);
    if (!cut) return;
    await cut;
    await this.switchOn(phone);
  }

  private async order(
    phone: Phone,
    deed: string,
    data: PlainObject = {},
    subjects: readonly string[] = [],
  ): Promise<Answer> {
    const answer = await phone.tell(deed, data);
    const code = answer.reason?.split(' ')[0] ?? answer.result?.code ?? '';
    const name = `${deed} "${answer.told}" ${code}`.trim();
    this.counts.set(name, (this.counts.get(name) ?? 0) + 1);
    const { token: _secret, ...shown } = data;
    const text = `${phone.name}: ${deed} ${JSON.stringify(shown)} -> ${answer.told} ${answer.reason ?? ''}`;
    for (const subject of [...subjects, phone.name]) this.ledger.note(subject, text);
    const isBroken = answer.reason === 'HANGS' || (/^(?:start|signIn)$/.test(deed) && answer.told !== 'yes');
    if (isBroken) console.log(`seed ${seed}: ${text}`);
    return answer;
  }

  private async write(phone: Phone): Promise<void> {
    this.values += 1;
    const person = phone.person as Somebody;
    const [deed, place] = pick([
      ['edit', shop(person)],
      ['move', personId(person)],
      ['note', purse(person)],
    ] as const);
    const [name, value] = [phone.name.replace(' ', ''), `value ${this.values}`];
    const key = `${place} ${name}`;
    const known = this.ledger.answers.get(key) ?? { values: [], isSure: true };
    this.ledger.answers.set(key, known);
    known.values.push(value);
    const { told } = await this.order(phone, deed, { place, name, value }, [key]);
    if (told === 'no') known.values.pop();
    else known.isSure = told === 'yes';
  }

  private async use(phone: Phone): Promise<void> {
    const offerId = pass(phone.person as Somebody);
    const count = this.ledger.uses.get(offerId) ?? { yes: 0, unsure: 0 };
    this.ledger.uses.set(offerId, count);
    const { told } = await this.order(phone, 'use', { offerId }, [offerId]);
    if (told !== 'no') count[told] += 1;
  }

  private async pay(phone: Phone): Promise<void> {
    const orderId = generateId();
    const amount = (1 + Math.floor(random() * 900)) / 100;
    const card = purse(phone.person as Somebody);
    const { told, result } = await this.order(phone, 'payBill', { cardId: card, amount, orderId }, [orderId, card]);
    this.ledger.bills.set(orderId, { told: told === 'yes' && result?.success !== true ? 'no' : told });
  }

  private async topUp(phone: Phone): Promise<void> {
    const person = phone.person as Somebody;
    const [orderId, cardId, amount] = [generateId(), purse(person), 1 + Math.floor(random() * 50)];
    const data = { cardId, shopId: shop(person), masterId: masterId('morrowbean'), amount, orderId };
    const { told, result } = await this.order(phone, 'topUp', data, [orderId, cardId]);
    this.ledger.topUps.set(orderId, { told: told === 'yes' && result?.success !== true ? 'no' : told });
  }

  /** The same club is offered on all phones of a person until each has heard that it was joined. */
  private async join(phone: Phone): Promise<void> {
    const person = phone.person as Somebody;
    const program = club(Math.floor(random() * CLUBS));
    const key = `${personId(person)} ${program}`;
    const answers = this.ledger.memberships.get(key) ?? [];
    this.ledger.memberships.set(key, answers);
    const data = { masterId: program, price: CLUB_PRICE, cardId: purse(person) };
    const { told, result } = await this.order(phone, 'join', data, [key, purse(person)]);
    const ends: Readonly<Record<string, Told>> = { success: 'yes', failed: 'no' };
    answers.push(told === 'yes' ? (ends[String(result?.status)] ?? 'unsure') : told);
  }

  /** Whoever has opened a door takes something out and closes it. */
  private async openMachine(phone: Phone): Promise<void> {
    const person = phone.person as Somebody;
    const owner = personId(person);
    const machineId = pick(Object.keys(MACHINES));
    const data = { machineId, masterId: masterId('umaroku'), cardId: purse(person), amount: HELD };
    const { told, result } = await this.order(phone, 'openMachine', data, [`${owner} machines`, purse(person)]);
    const count = this.ledger.doors.get(owner) ?? { yes: 0, unsure: 0 };
    this.ledger.doors.set(owner, count);
    if (told === 'yes' && result?.isOpen === true) count.yes += 1;
    else if (told !== 'no') count.unsure += 1;
    this.closeDoor(machineId, owner);
  }

  /** Of anybody's without an owner. */
  closeDoor(machineId: string, owner?: string): void {
    const { records } = this.backend;
    const machine = records.find('machine', machineId)?.row;
    const purchase = records.find('purchase', String(machine?.purchaseId));
    if (machine?.state !== 'open' || !purchase || (owner && purchase.owner !== owner)) return;
    const taken = Math.floor(random() * 3);
    this.ledger.charged.set(purchase.row.id, cents((MACHINES[machineId]?.item.price ?? 0) * taken));
    obeyMachine({ machine: machineId, taken }, this.backend);
  }

  /** From one phone alone: two that fill one bag at the same time lay things into it that the other doesn't know. */
  private async orderBag(phone: Phone): Promise<void> {
    if (phone.person !== 'lina' || this.ledger.orders.size === THINGS) return this.pay(phone);
    const sku = thing(this.ledger.orders.size + 1);
    const entry = { owner: phone.name, told: 'unsure' as Told };
    this.ledger.orders.set(sku, entry);
    const { told, result } = await this.order(phone, 'orderBag', { cardId: shop('lina'), sku }, [sku]);
    entry.told = told === 'yes' && result?.success !== true ? 'no' : told;
  }

  private async send(phone: Phone): Promise<void> {
    const from = phone.person as Somebody;
    const to = pick(PEOPLE.filter((person) => person !== from));
    // Each sum is sent once, so that it can be told from the others.
    const amount = this.ledger.transfers.size + 1;
    const cards = { cardId: purse(from), toCardId: purse(to) };
    const moved = { from: cards.cardId, to: cards.toCardId, amount, told: 'unsure' as Told };
    this.ledger.transfers.set(amount, moved);
    const data = { ...cards, masterId: masterId('cinevane'), amount: amount / 100 };
    const subjects = [`transfer ${amount}`, cards.cardId, cards.toCardId];
    // Whoever hears nothing tries again, on the same phone, and means the same.
    const { session } = phone;
    for (let tries = 0; tries < 3 && moved.told === 'unsure' && phone.session === session; tries += 1)
      moved.told = (await this.order(phone, 'send', data, subjects)).told;
  }

  private async give(phone: Phone): Promise<void> {
    const from = phone.person as Somebody;
    if (this.gifts >= GIFTS) return;
    const offerId = gift(from, this.gifts);
    this.gifts += 1;
    const to = pick(PEOPLE.filter((person) => person !== from));
    const { told } = await this.order(phone, 'give', { offerId, name: to, mobile: mobileOf(to) }, [offerId]);
    this.ledger.gifts.set(offerId, { told });
  }

  /** Gives a card with money on it, answers to one, takes one back or deletes one, on whichever phone. */
  private async passOn(phone: Phone): Promise<void> {
    const person = phone.person as Somebody;
    const chances = (['give', 'answer', 'takeBack'] as const).filter(
      (one) => this.giftCards.find(person, one).length > 0,
    );
    if (chances.length === 0) return;
    const chance = pick<Chance>(chances);
    const cards = this.giftCards.find(person, chance);
    const id = pick(cards);
    const to = pick(PEOPLE.filter((other) => other !== person));
    const deeds: Readonly<Record<Chance, readonly string[]>> = {
      give: [...Array.from({ length: 9 }, () => 'giveCard'), 'deleteCard'],
      answer: ['acceptCard', 'acceptCard', 'declineCard', 'deleteCard'],
      takeBack: ['takeBackCard'],
    };
    const data = { cardId: id, name: to, mobile: mobileOf(to) };
    const deed = pick(deeds[chance]);
    const { told, result } = await this.order(phone, deed, data, [id]);
    this.giftCards.note(id, told, deed === 'deleteCard' ? 'deleted' : result?.outcome);
  }

  private async restart(phone: Phone): Promise<void> {
    await phone.kill();
    await this.switchOn(phone);
  }

  async switchOn(phone: Phone): Promise<void> {
    await phone.switchOn();
    await this.order(phone, 'start');
  }

  private async leave(phone: Phone): Promise<void> {
    const { told, result } = await this.order(phone, 'signOut', { stays: chance(0.7) });
    if (told === 'yes' && result?.hasLeft === false) return;
    phone.session += 1;
    // What can't be sent was told, and is gone.
    if (told !== 'yes' || Number(result?.unsent) > 0)
      this.ledger.forgive(phone.name.replace(' ', ''), Number(result?.unsent ?? 100));
    if (phone.name === 'shared') phone.person = pick(['mira', 'noor']);
    await phone.kill();
    await phone.switchOn();
    await this.signIn(phone);
  }
}

async function run(): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'orvik-soak-'));
  // Beside the libraries, of which it reads some files.
  const bundled = join(__dirname, `../../node_modules/.cache/soak/${process.pid}`);
  const script = await bundlePhone(bundled);
  const carriedOut: number[] = [];
  let paySend: Handler | undefined;
  const backend = await startBackend({
    handlers: {
      'Cards.paySend': (call, peer) => {
        const answer = paySend?.(call, peer);
        const amount = cents(call.fields.amount);
        carriedOut.push(amount);
        ledger.note(
          `transfer ${amount}`,
          `the server carries out ${JSON.stringify([call.installationId, call.fields])}`,
        );
        return answer;
      },
    },
  });
  paySend = (await import('../backend/calls/payments')).paymentCalls['Cards.paySend'];
  furnish(backend);
  const balances = new Map(PEOPLE.map((person) => [purse(person), FIRST_BALANCE * 100]));
  const giftCards = new GiftCards(backend, PEOPLE);
  const ledger = new Ledger(backend, balances, USES, carriedOut, giftCards);
  const phones = PHONES.map(([name, person]) => new Phone(name, person, script, join(folder, name), backend.url));
  const story = new Story(backend, phones, ledger, giftCards);
  console.log(`seed ${seed}: ${steps} steps, at most ${minutes} minutes`);
  try {
    for (const phone of phones) await phone.switchOn();
    await Promise.all(phones.map((phone) => story.signIn(phone)));

    const end = performance.now() + minutes * 60_000;
    let left = steps;
    const live = async (phone: Phone): Promise<void> => {
      while (left > 0 && performance.now() < end) {
        left -= 1;
        if (left % 500 === 0)
          console.log(`${steps - left} steps after ${(performance.now() / 60_000).toFixed(1)} minutes`);
        await story.step(phone);
      }
    };
    await Promise.all(phones.map(live));

    backend.faults.clear();
    await Promise.all(phones.map((phone) => phone.kill().then(() => story.switchOn(phone))));
    const states = new Map<string, PhoneState>();
    // The last phone's changes have to reach the first one, too.
    for (const _round of [1, 2]) {
      for (const phone of phones) {
        const { result, reason } = await phone.tell('settle');
        if (result) states.set(phone.name, result as unknown as PhoneState);
        else console.log(`${phone.name} can't settle: ${reason}`);
      }
    }
    for (const id of Object.keys(MACHINES)) story.closeDoor(id);
    const differences = ledger.differences(states);
    console.log(`${steps - left} steps: ${story.summary}`);
    const isFine = differences.length === 0 && states.size === phones.length;
    console.log(isFine ? 'What people were told, the phones and the server agree.' : differences.join('\n'));
    process.exitCode = isFine ? 0 : 1;
  } finally {
    await Promise.all(phones.map((phone) => phone.kill()));
    await backend.close();
    for (const left of [folder, bundled]) rmSync(left, { recursive: true, force: true });
  }
}

void run();
