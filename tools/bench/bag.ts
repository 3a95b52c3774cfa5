/**
 * A tap on "plus" in a large bag, until the new total is there to be drawn; and the page of a message, until it can
 * be shown.
 */
import { type Measure, medianOf, milliseconds } from './support/measures';

const ROUNDS = 60;
const LINES = 60;
const OFFERS = 40;
/** What fits between two frames. */
const GOAL_MS = 16;

const TAGS = ['hot', 'cold', 'sweet', 'bakery', 'beans'] as const;
const tagOf = (at: number): string => TAGS[at % TAGS.length] ?? '';

const option = (title: string, prices: readonly number[]) => ({
  title,
  values: prices.map((price, at) => ({ title: `${title} ${at}`, price, selected: at === 1 })),
});
const line = (at: number) => ({
  id: `line-${at}`,
  sku: `sku-${at}`,
  variantId: `variant-${at}`,
  title: `Product ${at}`,
  quantity: 1 + (at % 4),
  unitPrice: 2 + at / 10,
  tags: [tagOf(at)],
  options: [option('Size', [0, 1, 2]), option('Milk', [0, 0.5]), option('Extra', [0, 1, 1.5, 2])],
});

/** Each could apply: its conditions hold, and its things are in the bag. */
const offer = (at: number) => ({
  id: `offer-${at}`,
  masterId: `master-${at}`,
  discount: {
    id: `discount-${at}`,
    name: `Offer ${at}`,
    kind: at % 3 === 0 ? 'fixed' : 'percentage',
    value: at % 3 === 0 ? 1 + at / 10 : 0.05,
    use: at % 7 === 0 ? 'alone' : 'combine',
    targetType: at % 10 === 0 ? 'shipping' : 'item',
    allocation: { method: at % 2 === 0 ? 'across' : 'each' },
    qualifiers: JSON.stringify({ redeem: { subtotalPrice: { $gte: 10 } }, entitled: { tags: tagOf(at) } }),
    ...(at % 5 === 0 && { entitled: { prerequisiteQuantity: 2, entitledQuantity: 1 } }),
  },
});

const zones = Array.from({ length: 20 }, (_, at) => ({
  price: 3 + at,
  countryCode: 'SG',
  qualifier: { postCode: { $regex: `^${String(at).padStart(2, '0')}` } },
}));

async function measureBag(): Promise<Measure> {
  const { Bag } = await import('@/commerce/bag');
  const { applyOffers } = await import('@/commerce/service/offers');
  const { repriceFulfillment } = await import('@/commerce/service/fulfillments');
  const offers = Array.from({ length: OFFERS }, (_, at) => offer(at));
  const address = { type: 'private', name: 'Home', postCode: '160055', country: 'SG' } as const;
  const bag = new Bag({
    name: 'default',
    currency: { code: 'SGD', precision: 2 },
    taxes: [{ rate: 0.09 }],
    policy: { offers, fulfillments: { deliver: { countries: ['SG'], pricing: { zones } } } },
    fulfillment: { type: 'deliver', price: 0, destination: address },
  });
  for (let at = 0; at < LINES; at += 1) bag.addItem(line(at));
  let stored = JSON.stringify(bag);

  const press = (round: number): void => {
    const changed = new Bag(JSON.parse(stored));
    changed.updateItemQuantity(`line-${round % LINES}`, 1 + (round % 5));
    repriceFulfillment(changed);
    applyOffers(changed, offers);
    stored = JSON.stringify(changed);
  };
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) times.push(await milliseconds(() => press(round)));
  const { discountsApplied, totalPrice } = JSON.parse(stored);
  const detail = `${LINES} lines, ${discountsApplied.length} of ${OFFERS} offers apply, total ${totalPrice}`;
  return { name: 'Change a quantity until the new total', value: medianOf(times), unit: 'ms', goal: GOAL_MS, detail };
}

const PAGE_BYTES = 200_000;
const PAGE_GOAL_MS = 50;

/** As brands' tools write them: long, with a value or a picture in every other line. */
function letter(): string {
  const lines = (at: number) =>
    [
      `<% if (offers[${at}]) { %><section style="width:<%= PAGE_WIDTH %>px">`,
      `<img src="<%= PATH.RSRC %>picture-${at % 40}.webp" alt="<%= CONTENT.param.alt %>">`,
      `<p>Dear <%= DATA.personalize.name %>, this is number ${at}.</p><%- CONTENT.param.html %></section><% } %>`,
    ].join('\n');
  const count = Math.ceil(PAGE_BYTES / lines(100).length);
  const body = Array.from({ length: count }, (_, at) => lines(at)).join('\n');
  return `<!doctype html><html><head><title>Letter</title></head><body>${body}</body></html>`;
}

async function measurePage(): Promise<Measure> {
  const { placeFiles, renderPage } = await import('@/messages/pages/template');
  const page = letter();
  const folder = '../../resources/body/en/';
  const constants = {
    DEVICE: { WIDTH: 390 },
    LANGUAGE: 'en',
    PAGE_WIDTH: 390,
    PAGE_SCALE: 390 / 320,
    PATH: { RSRC: folder },
    CONTENT: { language: 'en', param: { alt: 'A cup & a saucer', html: '<b>Yours</b>' } },
    DATA: { personalize: { name: 'Mira' } },
  };
  const names = Array.from({ length: 40 }, (_, at) => `picture-${at}.webp`);
  const addresses = new Map(names.map((name) => [name, `file:///messages/${name}`]));
  const times: number[] = [];
  let shown = '';
  for (let round = 0; round < ROUNDS; round += 1) {
    times.push(
      await milliseconds(() => {
        shown = placeFiles(renderPage(page, constants), [folder], addresses);
      }),
    );
  }
  const pictures = shown.split('file:///messages/').length - 1;
  const detail = `${Math.round(page.length / 1000)} kB with ${page.split('<%').length - 1} tags, ${pictures} pictures placed`;
  return { name: 'Fill the page of a message', value: medianOf(times), unit: 'ms', goal: PAGE_GOAL_MS, detail };
}

export const measure = async (): Promise<Measure[]> => [await measureBag(), await measurePage()];
