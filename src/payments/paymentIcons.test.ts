import {
  getAppStoreUrls,
  getCardBrandIcon,
  getCardBrandIconDimensions,
  getPaymentIcon,
  getPaymentIconDimensions,
  getPaymentIconWithFallback,
  getSupportedCardBrands,
  scalePaymentIcon,
} from './paymentIcons';

it('finds pictures by whatever name people and processors use', () => {
  expect([getPaymentIcon('Apple Pay'), getPaymentIcon('apple-pay')]).not.toContain(null);
  expect(['American Express', 'DINERS', 'visa'].map(getCardBrandIcon)).not.toContain(null);
  expect([getPaymentIcon('constructor'), getCardBrandIcon(''), getCardBrandIcon(undefined)]).toEqual([
    null,
    null,
    null,
  ]);
  const [visa, card] = [getPaymentIcon('visa'), getPaymentIcon('card')];
  expect([getPaymentIconWithFallback('new', 'visa'), getPaymentIconWithFallback('new', 'other')]).toEqual([visa, card]);
});

it('keeps the shape of cards, and knows where wallets are installed from', () => {
  expect(scalePaymentIcon(35)).toEqual({ width: 56, height: 35 });
  expect([getPaymentIconDimensions(), getCardBrandIconDimensions('visa')]).toEqual(
    Array(2).fill({ width: 80, height: 50 }),
  );
  expect(getSupportedCardBrands().map(({ displayName }) => displayName)).toContain('Mastercard');
  expect(getAppStoreUrls('grabpay')?.android).toBe('market://details?id=com.grabtaxi.passenger');
  expect(getAppStoreUrls('paynow')).toBeNull();
});
