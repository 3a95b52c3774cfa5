import { screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import type { Row } from '@/data/records/base/rows';
import { type Reward, RewardModel } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { draw } from '@/shared/ui/testing/draw';
import { KeepEarningCard } from './KeepEarningCard';

const stamps = [{ stamped: true }, {}, {}];
const spend = { qualifiers: { issuestamps: { totalPrice: { $gte: 5 } } } };
const cup = { name: 'A cup', discount: { kind: 'amount', value: 6 }, stamps };

it.each<{ what: string; row: Row; isOnly?: boolean; said: string[] }>([
  { what: 'what is to be spent', row: { ...spend, levels: [cup] }, said: ['Spend $10 more for', '$6', 'A cup'] },
  { what: 'how many stamps are missing', row: { levels: [cup] }, said: ['2 more stamps for', '$6', 'A cup'] },
  {
    what: 'what a stamp costs when nobody knows what it is worth',
    row: { ...spend, levels: [{ name: 'A cup', stamps }] },
    said: ['Spend $5 for a stamp', '—', 'A cup'],
  },
  {
    what: 'what it gives in all, beside others',
    row: { levels: [cup, { ...cup, name: 'A cake' }] },
    isOnly: false,
    said: ['2 more stamps for', '$6', 'A cup', '$12 still to earn'],
  },
])('says $what', async ({ row, isOnly = true, said }) => {
  await globalI18nManager.init();
  const database = await openTestDatabase();
  database.write(() => RewardModel.create(database, { id: 'r', masterId: 'm', personId: 'p', ...row }));
  const reward = new RewardInstance(database.objectForPrimaryKey<Reward>('Reward', 'r') as RewardInstance['instance']);
  draw(<KeepEarningCard item={{ reward, levelIndex: 0 }} isOnly={isOnly} onPress={() => undefined} />, { database });
  for (const text of said) expect(screen.getByText(text)).toBeTruthy();
  expect(screen.queryAllByText(/still to earn/)).toHaveLength(isOnly ? 0 : 1);
});
