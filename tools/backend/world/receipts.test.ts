import { Records, type Row } from '../records';
import { receiptPage, receiptRow } from './receipts';

it('says when and where something was bought, when it is ready, and how it was paid', () => {
  const records = new Records();
  const scheduled = { minTime: '2026-12-28T23:45:00Z', maxTime: '2026-12-29T00:00:00Z' };
  const destination = { name: 'Morrowbean Joo Chiat', timeZone: 'Asia/Singapore' };
  const order = {
    items: [{ quantity: 1, title: 'Espresso', price: 3.6 }],
    totalPrice: 3.6,
    fulfillment: { type: 'pickup', title: 'Pickup', scheduled, destination },
  };
  const master = { id: 'm', brand: { short: 'Morrowbean' } } as unknown as Row;
  const row = receiptRow(order, master, { id: '6b319bd01a', personId: 'p', methods: ['paynow'] });
  records.put({ ...row, when: { sent: '2026-12-27T23:17:00Z' } }, 'p');
  const page = receiptPage(records, row.id, 'body');
  for (const fact of [
    '28 Dec 2026, 07:17',
    'Waits for you at Morrowbean Joo Chiat',
    '29 Dec, 07:45–08:00',
    'PayNow',
    'D01A',
  ])
    expect(page).toContain(fact);
});
