import { standIns } from '@/platform/standIns';
import { GooglePayBridgeError, type GooglePayConfig } from '@/platform/walletSheets/types';
import { applePayBridge, captureGooglePayCredentials, completeApplePaySheet } from './walletSheets';

const config: GooglePayConfig = {
  gateway: 'razer',
  gatewayMerchantId: 'orvik',
  googlePayMerchantId: '',
  allowedAuthMethods: ['PAN_ONLY'],
  supportedNetworks: ['VISA'],
  currencyCode: 'SGD',
  countryCode: 'SG',
  environment: 'TEST',
};
afterEach(() => standIns.reset());

const ask = () => captureGooglePayCredentials(config, { totalPrice: 12.5, price: '12.50', currency: 'SGD' });

it("tells a person who closes Google's sheet from a payment that fails", async () => {
  expect(await ask()).toMatchObject({ cardInfo: { cardNetwork: 'VISA' } });
  standIns.answerGooglePay('cancel');
  expect(await ask()).toBeNull();
  const otherwise = new GooglePayBridgeError('user cancelled Google Pay', 'ERROR');
  standIns.answerGooglePay(otherwise);
  await expect(ask()).rejects.toBe(otherwise);
});

it('has no Apple Pay on Android, and nothing to close there', async () => {
  const sheet = { merchantIdentifier: '', supportedNetworks: [], currencyCode: 'SGD', countryCode: 'SG' };
  await expect(
    applePayBridge.presentApplePay(sheet, { totalPrice: 1, price: '1.00', currency: 'SGD' }),
  ).rejects.toThrow('ApplePayBridge is only available on iOS');
  await expect(completeApplePaySheet('1', true)).resolves.toBeUndefined();
});
