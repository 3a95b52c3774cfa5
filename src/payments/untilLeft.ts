import type { PaymentOutcome, PaymentRequest } from './request';

export type LeftOutcome = PaymentOutcome | { readonly status: 'left'; readonly result?: undefined };

/**
 * For whoever waits for the sheet and not for the money: a payment that goes on elsewhere after the sheet has closed
 * counts as "left". The person is told how it ends.
 */
export const untilLeft = (
  request: PaymentRequest,
  show: (request: PaymentRequest) => Promise<PaymentOutcome>,
): Promise<LeftOutcome> =>
  new Promise((resolve, reject) => {
    const config = { ...request.config, onLeft: () => resolve({ status: 'left' }) };
    show({ ...request, config }).then(resolve, reject);
  });
