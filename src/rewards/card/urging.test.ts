import { globalI18nManager } from '@/core/i18n/manager';
import { translate } from '@/core/i18n/translate';
import { urgeOn } from './urging';

const paid = { amount: '$5', spend: '$10' };

it.each([
  { stamps: 1, more: paid, said: ['With the next stamp: A cup', 'Spend $5 for the last one'] },
  { stamps: 1, more: {}, said: ['With the next stamp: A cup', '1 stamp to go'] },
  { stamps: 2, more: paid, said: ['Only $10 to go: A cup', '2 stamps to go'] },
  { stamps: 3, more: paid, said: ['One stamp for every $5', '3 stamps to go'] },
  { stamps: 3, more: {}, said: ['For a full card: A cup', '3 stamps to go'] },
])('urges people on with $stamps to go: $said', async ({ stamps, more, said }) => {
  await globalI18nManager.init();
  const { title, subtitle } = urgeOn({ stamps, name: 'A cup', ...more }, translate);
  expect([title, subtitle]).toEqual(said);
});
