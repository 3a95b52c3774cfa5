import { toGoogleRequest } from './googleRequest';

const config = {
  gateway: 'razer',
  gatewayMerchantId: 'orvik',
  googlePayMerchantId: '',
  allowedAuthMethods: ['PAN_ONLY'],
  supportedNetworks: ['VISA'],
  currencyCode: 'SGD',
  countryCode: 'SG',
  environment: 'TEST',
};

/** Google refuses "12.5", and "1200.00" for money that has no cents. */
it.each([
  [12.5, 'SGD', '12.50'],
  [0.1 + 0.2, 'SGD', '0.30'],
  [1200, 'JPY', '1200'],
])('writes %s %s as "%s"', (totalPrice, currency, price) => {
  expect(toGoogleRequest(config, { totalPrice, currency })).toMatchObject({
    transactionInfo: { totalPrice: price, currencyCode: currency },
  });
});
