import { screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import type { CardRenderData } from '../face/types';
import { CardFull } from './CardFull';

const CARD: CardRenderData = {
  id: 'c1',
  masterId: 'm1',
  brandName: 'Driftline',
  cardName: 'Keyring',
  userDisplayName: 'Mira Tan',
  isCustomCard: false,
  image: { irregularShape: false, transparency: false, fitMode: 'contain' },
  front: { fullCardName: 'Driftline Keyring', showCardName: false },
  back: { barcode: { type: 'QRCODE', value: '9525445481002001' }, number: '9525', isExpired: false, managed: true },
};

beforeEach(() => globalI18nManager.init());

it.each([
  { picture: 'low', containerSize: { width: 342, height: 136 } },
  { picture: 'narrow', containerSize: { width: 136, height: 213 } },
  { picture: 'like a card', containerSize: { width: 342, height: 213 } },
])('has a code that tills can read, also where its picture is $picture', ({ containerSize }) => {
  draw(<CardFull data={CARD} containerSize={containerSize} isFlipped />);
  const [code] = screen.getByLabelText('Card code').children;
  const { width = 0 } = typeof code === 'object' ? (StyleSheet.flatten(code.props.style) ?? {}) : {};
  // 16 mm on a phone.
  expect(width).toBeGreaterThan(100);
});

it('leaves room for the number under its bars in a window half as wide', () => {
  const number = '3159206786';
  const back = { barcode: { type: 'CODE128', value: number }, number, isExpired: false, managed: false } as const;
  draw(<CardFull data={{ ...CARD, back }} containerSize={{ width: 168, height: 106 }} isFlipped />);
  const paper = screen.getByLabelText('Card code');
  const [code] = paper.children;
  const { paddingVertical } = StyleSheet.flatten(paper.props.style);
  const { height } = typeof code === 'object' ? StyleSheet.flatten(code.props.style) : {};
  expect(2 * paddingVertical + height).toBeLessThan(0.6 * 106);
});

it('says the name of a card once that its brand has named after itself', () => {
  const card = { ...CARD, cardName: 'Driftline Keyring' };
  draw(<CardFull data={card} containerSize={{ width: 342, height: 213 }} />);
  expect(screen.getByRole('button', { name: 'Driftline Keyring, Mira Tan' })).toBeVisible();
});

it.each([
  { isFlipped: false, name: 'Driftline, Keyring, Mira Tan' },
  { isFlipped: true, name: 'Card number 9525' },
])('says that "$name" turns the card', ({ isFlipped, name }) => {
  draw(<CardFull data={CARD} containerSize={{ width: 342, height: 213 }} isFlipped={isFlipped} />);
  expect(screen.getByRole('button', { name })).toHaveProp('accessibilityHint', 'Turns the card over');
});
