/** Offers and tickets as cards, in every state and with the words that are hardest to fit. */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { type PartyServices, setPartyServices } from '@/core/services';
import { useRealm, useRealmQuery } from '@/data/hooks/live';
import type { Row } from '@/data/records/base/rows';
import { CardModel } from '@/data/records/cards/card';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { Section } from '@/shared/ui/gallery/parts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OfferCard } from '../card/OfferCard';
import { TicketCard } from '../TicketCard';

const HOUR = 3_600_000;
const at = (hours: number): Date => new Date(Date.now() + hours * HOUR);

const picture = (from: string, to: string) => {
  const stops = `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="640" height="420"><linearGradient id="g" x2="1" y2="1">${stops}</linearGradient><rect width="100%" height="100%" fill="url(#g)"/><circle cx="470" cy="150" r="90" fill="#fff" opacity=".25"/></svg>`;
  return { url: `data:image/svg+xml,${encodeURIComponent(svg)}` };
};

const gift = { sourceType: 'offer', mode: 'transfer', createdAt: at(-30), when: {} };

const OFFERS: Readonly<Record<string, Row>> = {
  voucher: {
    kind: 'voucher',
    name: 'Book voucher',
    description: 'For ten books bought. Magazines count as half.',
    discount: { kind: 'fixed', value: 10, currency: 'SGD' },
    endTime: at(600),
    redemption: { limit: 3, remain: 2, channels: ['store', 'online'] },
    barcode: '4006381333931',
    shareModes: ['transfer'],
    when: { viewed: at(-3), redeemed: at(-0.1) },
  },
  pile: {
    name: 'A cup on us',
    discount: { kind: 'percentage', value: 1 },
    endTime: at(30),
    redemption: { limit: 1, remain: 1, channels: ['store'] },
  },
  long: {
    name: 'Twenty per cent off everything that you can carry home on a Tuesday afternoon in the rain',
    description:
      'On every bag of whole beans, also the rare ones, and on all that goes with them: filters, kettles, grinders and cups, but not on spare parts.',
    discount: { kind: 'percentage', value: 0.2 },
    images: [],
    redemption: { authorize: 'scan', channels: ['store'], limit: 1, remain: 1 },
    endTime: at(2000),
  },
  ahead: { name: 'Birthday slice', startTime: at(50), endTime: at(900), discount: { kind: 'percentage', value: 1 } },
  used: {
    name: 'Free seasoned egg',
    state: 'redeemed',
    when: { redeemed: at(-140) },
    redemption: { limit: 1, remain: 0, channels: ['store'] },
  },
  given: {
    name: 'Lounge for two',
    state: 'transferring',
    sharings: [{ ...gift, id: 's1', sourceId: 'given', recipient: { name: 'Kenji Arai', mobile: '819012345678' } }],
  },
};
const venue = {
  name: 'Cinevane Joo Chiat',
  shortAddress: '33 Joo Chiat Walk, Singapore',
  position: [{ Hall: '3' }, { Row: 'F' }, { Seat: '12' }],
  lat: 1.3,
  lng: 103.8,
};
const now = { startTime: at(0.5), endTime: at(3), checkin: { mode: 'display', startTime: at(-1), endTime: at(2) } };
const seat = {
  kind: 'ticket',
  name: 'Harbour of Glass',
  title: 'Harbour of Glass',
  brand: 'Cinevane',
  cardId: 'd',
  venue,
  barcode: 'A1B2C3D4',
  barcodeType: 'QRCODE',
  shareModes: ['transfer'],
};
const TICKETS: Readonly<Record<string, Row>> = {
  door: { ...seat, ...now },
  five: {
    ...seat,
    ...now,
    name: 'The Society of Friends of Slow Coffee: annual members’ evening with supper',
    venue: { ...venue, position: [{ Gate: 'North 4' }] },
    when: { redeemed: at(-0.2) },
    redemption: { limit: 5, remain: 4 },
    images: [],
  },
  later: { ...seat, startTime: at(60), endTime: at(63) },
  sent: {
    ...seat,
    startTime: at(60),
    endTime: at(63),
    state: 'transferring',
    sharings: [
      { ...gift, id: 's2', sourceId: 'sent', sourceType: 'ticket', recipient: { name: 'Kenji Arai', mobile: '' } },
    ],
  },
  over: { ...seat, startTime: at(-60), endTime: at(-57) },
};

const STACKS: Readonly<Record<string, number>> = { pile: 4 };

/** What the cards ask of the app: a shop that always agrees. */
function playServices(database: ReturnType<typeof useRealm>): void {
  const redeemOffer = async (id: string) => {
    const offer = database.objectForPrimaryKey<Offer>('Offer', id);
    const remain = (offer?.redemption?.remain ?? 1) - 1;
    const redemption = { ...offer?.redemption, remain };
    const changes = { when: { redeemed: new Date() }, redemption, ...(remain < 1 && { state: 'redeemed' }) };
    if (offer) database.write(() => OfferModel.mark(offer, changes));
    return { refusal: Promise.resolve(null) };
  };
  setPartyServices({
    offerService: { redeemOffer },
    personService: { getPersonId: () => 'p' },
    cardRepository: { findById: async () => null },
    contactService: { getContactByMobile: async () => undefined },
    sharingService: { cancelSharing: async () => ({ success: false }), isShared: async () => false },
  } as unknown as PartyServices);
}

export default function Offers() {
  const database = useRealm();
  const { colors } = useTheme();
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    playServices(database);
    database.write(() => {
      const style = { light: { primary: '#7c2d12' }, dark: { primary: '#fdba74' } };
      CardMasterModel.create(database, { id: 'm', name: 'Morrowbean', brand: { short: 'Morrowbean', style } });
      CardModel.create(database, { id: 'c', masterId: 'm', personId: 'p', state: 'active' });
      const film = { light: { primary: '#9f1239' }, dark: { primary: '#fb7185' } };
      CardMasterModel.create(database, { id: 'n', name: 'Cinevane', brand: { short: 'Cinevane', style: film } });
      CardModel.create(database, { id: 'd', masterId: 'n', personId: 'p', state: 'active' });
      for (const [id, row] of Object.entries({ ...OFFERS, ...TICKETS })) {
        const usual = {
          masterId: id,
          cardId: 'c',
          personId: 'p',
          brand: 'Morrowbean',
          state: 'active',
          kind: 'discount',
        };
        OfferModel.create(database, {
          ...usual,
          images: [picture('#b45309', '#431407')],
          when: {},
          terms: '<p>One use for each member.</p>',
          ...row,
          id,
        });
      }
    });
    setReady(true);
  }, [database]);
  const offers = useRealmQuery<Offer>('Offer', (all) => all.filtered('kind != "ticket"'));
  const tickets = useRealmQuery<Offer>('Offer', (all) => all.filtered('kind == "ticket"'));
  return (
    <>
      <Section title="Tickets">
        <ScrollView horizontal style={{ backgroundColor: colors.background.tertiary }}>
          {isReady &&
            tickets.map((ticket) => (
              <View key={ticket.id} style={{ padding: 12 }}>
                <TicketCard
                  ticket={ticket}
                  width={326}
                  height={620}
                  stack={ticket.id === 'later' ? [...tickets].slice(0, 3) : undefined}
                  onExpand={() => undefined}
                />
              </View>
            ))}
        </ScrollView>
      </Section>
      <Section title="Offers">
        <ScrollView horizontal style={{ backgroundColor: colors.background.tertiary }}>
          {isReady &&
            offers.map((offer) => (
              <View key={offer.id} style={{ padding: 12 }}>
                <OfferCard offer={offer} width={326} height={620} stackCount={STACKS[offer.id] ?? 0} />
              </View>
            ))}
        </ScrollView>
      </Section>
    </>
  );
}
