/** What Google's sheet is asked for, in Google's own words. */
import type { GooglePayConfig, WalletSheetRequest } from './types';

const VERSION = { apiVersion: 2, apiVersionMinor: 0 };

export function toGoogleRequest(config: GooglePayConfig, { price, currency }: WalletSheetRequest): object {
  const { gateway, gatewayMerchantId, googlePayMerchantId: merchantId } = config;
  const card = {
    type: 'CARD',
    parameters: { allowedAuthMethods: config.allowedAuthMethods, allowedCardNetworks: config.supportedNetworks },
    tokenizationSpecification: { type: 'PAYMENT_GATEWAY', parameters: { gateway, gatewayMerchantId } },
  };
  return {
    ...VERSION,
    ...(merchantId && { merchantInfo: { merchantId } }),
    allowedPaymentMethods: [card],
    transactionInfo: {
      totalPriceStatus: 'FINAL',
      totalPrice: price,
      currencyCode: currency || config.currencyCode,
      countryCode: config.countryCode,
    },
  };
}

/** Whether the phone could show a sheet at all, with whatever cards the person has. */
export const READY_REQUEST = {
  ...VERSION,
  allowedPaymentMethods: [
    {
      type: 'CARD',
      parameters: { allowedAuthMethods: ['PAN_ONLY', 'CRYPTOGRAM_3DS'], allowedCardNetworks: ['VISA', 'MASTERCARD'] },
    },
  ],
};
