/** What lets anybody pay stays where it belongs. */
import { inspect } from 'node:util';
import { setErrorRecorder, setLogLevel, setLogOutput } from '@/core/log/logger';
import { storageRegistry } from '@/core/storage/stores';
import { getValue } from '@/core/util/objects';
import { standIns } from '@/platform/standIns';
import { app, checkOut, PAYER, pay, SHOP, services } from '../testing/payer';

describe('what lets anybody pay', () => {
  const written: string[] = [];
  const write = (...parts: unknown[]): void => void written.push(inspect(parts, { depth: 12 }));

  beforeEach(() => {
    written.length = 0;
    setLogLevel('debug');
    setLogOutput(write);
    setErrorRecorder(async (record) => write(record));
  });
  afterEach(() => {
    setLogLevel('warn');
    setLogOutput(null);
    setErrorRecorder(null);
  });

  /** Everything that the phone keeps outside its credential store. */
  const stored = (): string =>
    inspect(
      [
        Object.values(storageRegistry).map((store) => store.getAllKeys().map((key) => store.getString(key))),
        app.database.schema
          .filter(({ embedded }) => !embedded)
          .map(({ name }) => [...app.database.objects<object>(name)].map((record) => JSON.stringify(record))),
      ],
      { depth: 12, maxArrayLength: null, maxStringLength: null },
    );
  /** What only those calls may carry that pay with it. */
  const uploaded = (): string =>
    inspect(
      app.backend.received().filter(({ name }) => !/^Cards\.(orderPay|paymentMethods)/.test(name)),
      { depth: 12, maxArrayLength: null, maxStringLength: null },
    );

  it('is neither stored nor logged nor sent elsewhere, however a payment ends', async () => {
    const card = { paymentMethodId: 'pm_hushhush', brand: 'Visa', last4: '4242' };
    standIns.playPayments({ card });
    const request = { type: 'card', provider: 'stripe', personId: PAYER, source: 'payment_sheet' } as const;
    await services.paymentService.setupPaymentMethod(request);
    const reasons = ['card_declined', 'expired_card', 'insufficient_funds', 'incorrect_cvc', 'authentication_required'];
    const plans = [
      ...reasons.map((reason) => ({ answer: 'decline', reason }) as const),
      { answer: 'cancel' } as const,
      { answer: 'accept' } as const,
    ];
    for (const plan of plans) {
      standIns.playPayments(plan);
      for (const method of ['card', 'googlepay', 'grabpay']) {
        const checkout = await checkOut();
        const result = await pay(checkout, method);
        write(result);
        if (result.success) await services.bagService.finalizeCheckout(checkout.checkoutId, result);
        else await services.bagService.cancelCheckout(checkout.checkoutId, 'Not paid');
        await services.bagService.clearBag(SHOP, 'default');
      }
    }
    app.backend.faults.add({ call: 'Cards.orderPay', times: 1, fault: { kind: 'drop', when: 'after' } });
    await pay(await checkOut(), 'card').catch(write);
    write(standIns.crashReports);

    const secrets = app.backend.records
      .live('purchase', PAYER)
      .map(({ intent }) => String(getValue(intent, 'clientSecret')).split('_secret_')[1]);
    expect(secrets.filter(Boolean).length).toBeGreaterThan(20);
    const everywhere = [written.join('\n'), stored(), uploaded()];
    // The search finds what is there.
    expect(everywhere.every((text) => text.includes(PAYER))).toBe(true);
    const found = [...secrets, card.paymentMethodId, `cus_${PAYER}`].flatMap((secret) =>
      everywhere.flatMap((text) => {
        const at = secret ? text.indexOf(secret) : -1;
        return at < 0 ? [] : [text.slice(Math.max(0, at - 100), at + 40)];
      }),
    );
    expect(found).toEqual([]);
  });
});
