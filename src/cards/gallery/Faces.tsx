/** Cards in every state in which people meet them. */
import { useRef } from 'react';
import { View } from 'react-native';
import { CardFront } from '@/cards/CardFront';
import type { CardFaceBack, CardFaceFront, CardRenderData } from '@/cards/face/types';
import { CardFull, type CardFullHandle } from '@/cards/presentation/CardFull';
import { CardSize, useCardSize } from '@/cards/presentation/useCardSize';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { facePicture } from '@/shared/ui/gallery/facePicture';
import { Row, Section } from '@/shared/ui/gallery/parts';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';

const TEAL = facePicture('#0f766e', '#134e4a');
const SAND = facePicture('#fde68a', '#f59e0b');
const WIDE = facePicture('#7c3aed', '#db2777', 800, 400);

interface Given {
  readonly image?: Partial<CardRenderData['image']>;
  readonly front?: Partial<CardFaceFront>;
  readonly back?: Partial<CardFaceBack>;
}

const cardOf = (name: string, { image, front, back }: Given = {}): CardRenderData => ({
  id: name,
  masterId: 'm',
  brandName: name,
  cardName: name,
  userDisplayName: '',
  isCustomCard: false,
  image: { irregularShape: false, transparency: false, fitMode: 'contain', ...image },
  front: { fullCardName: name, showCardName: false, ...front },
  back: { isExpired: false, managed: false, ...back },
});

const badge = (unread: number, valid = 0, attention = false) => ({ unread, valid, attention });
const euros = { balance: 25.5, balanceCurrency: 'EUR' };

const FACES: Readonly<Record<string, CardRenderData>> = {
  'Badge, initials, balance': cardOf('Kettle & Crumb', {
    image: TEAL,
    front: { badge: badge(3), userInitials: 'AB', ...euros },
  }),
  'Things to use; pale picture': cardOf('Sunday Bakery', {
    image: SAND,
    front: { badge: badge(0, 12), userInitials: 'LM' },
  }),
  'Attention, a long balance': cardOf('Harbour', {
    image: WIDE,
    front: { badge: badge(4, 0, true), userInitials: 'K', balance: 123_456_789.5, balanceCurrency: 'IDR' },
  }),
  "The brand's own look of the balance": cardOf('Beans', {
    image: TEAL,
    front: {
      ...euros,
      balanceFormat: '{value} {symbol}',
      balanceStyle: {
        color: '#134e4a',
        fontSize: 24,
        containerStyle: { backgroundColor: '#ffffff', borderRadius: 12, paddingHorizontal: 12, paddingVertical: 4 },
      },
    },
  }),
  'A name over a picture': cardOf('Library card', { image: SAND, front: { showCardName: true } }),
  'No picture': cardOf('Corner Bookshop', { front: { badge: badge(1), userInitials: 'AB' } }),
  'No picture, a long name and a balance': cardOf(
    'The Old Town Society of Friends of Slow Coffee and Fine Pastries Membership',
    { front: { badge: badge(120), ...euros } },
  ),
};

function Small({ face }: { readonly face: CardRenderData }) {
  return <CardFront data={face} slotSize={useCardSize(CardSize.SMALL)} />;
}

function Big({ face }: { readonly face: CardRenderData }) {
  return <CardFront data={face} slotSize={useCardSize()} />;
}

const back = (type: BarcodeType, value: string, more: Partial<CardFaceBack> = {}): Partial<CardFaceBack> => ({
  barcode: { type, value },
  number: value,
  joinDate: 'Mar 4, 2021',
  ...more,
});

const BACKS: Readonly<Record<string, CardRenderData>> = {
  'EAN 13': cardOf('Kettle & Crumb', { image: TEAL, back: back('EAN13', '4006381333931', { managed: true }) }),
  'QR code, expired': cardOf('Sunday Bakery', {
    image: SAND,
    back: back('QRCODE', 'SB-2044-8812', { expireDate: 'Jan 31, 2026', isExpired: true }),
  }),
  'A code without number': cardOf('Harbour', { image: WIDE, back: back('AZTEC', 'HARBOUR-33', { number: '' }) }),
  'Code 128, as long as numbers get': cardOf('Beans', {
    image: TEAL,
    back: back('CODE128', '123456789012345678901234567890', { expireDate: 'Dec 24, 2031' }),
  }),
  PDF417: cardOf('Ferry', { image: SAND, back: back('PDF417', 'FERRY 20 4471 2', { joinDate: undefined }) }),
  'No code that could be drawn': cardOf('Gym', { image: WIDE, back: back('EAN13', '12', { number: '0012 3345' }) }),
  'Only a number': cardOf('Pool', { back: { number: '77 120', expireDate: 'Jan 2, 2027' } }),
};

function Turning({ face }: { readonly face: CardRenderData }) {
  const card = useRef<CardFullHandle>(null);
  return (
    <View style={{ gap: 8 }}>
      <CardFull ref={card} data={face} />
      <OrvikButton title="Turn" size="sm" onPress={() => card.current?.flip()} />
    </View>
  );
}

export default function Faces() {
  return (
    <>
      <Section title="Small">
        <Row>
          {Object.entries(FACES).map(([name, face]) => (
            <Small key={name} face={face} />
          ))}
        </Row>
      </Section>
      {Object.entries(FACES).map(([name, face]) => (
        <Section key={name} title={name}>
          <Big face={face} />
        </Section>
      ))}
      <Section title="Backs">
        {Object.entries(BACKS).map(([name, face]) => (
          <View key={name} style={{ gap: 8 }}>
            <OrvikText>{name}</OrvikText>
            <CardFull data={face} isFlipped />
          </View>
        ))}
      </Section>
      <Section title="Turned by a tap or a button">
        {Object.values(BACKS)
          .slice(0, 1)
          .map((face) => (
            <Turning key={face.id} face={face} />
          ))}
      </Section>
    </>
  );
}
