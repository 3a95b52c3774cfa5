/** Stamp cards in every state, on a large phone and on a small one, and the stamp as it comes down. */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useRealm, useRealmQuery } from '@/data/hooks/live';
import type { Row } from '@/data/records/base/rows';
import { type Reward, RewardModel } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { NavButton } from '@/shared/ui/buttons/NavButton';
import { Section } from '@/shared/ui/gallery/parts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { RewardCard } from '../card/RewardCard';
import type { Vouchers } from '../rules/vouchers';

const DAY = 86_400_000;
const day = (days: number): Date => new Date(Date.now() + days * DAY);

const level = (name: string, count: number, stamped: number, more: Row = {}) => ({
  name,
  stamps: Array.from({ length: count }, (_, index) => ({
    stamped: index < stamped,
    issuedAt: index < stamped ? day(-9) : undefined,
  })),
  ...(count === stamped && { completedAt: day(-2) }),
  ...more,
});

const REWARDS: Readonly<Record<string, Row>> = {
  filling: { levels: [level('A free cup', 8, 5)] },
  nearly: { levels: [level('A tasting for two with everything that is roasted on that day', 10, 9)] },
  full: { levels: [level('Afternoon tea', 5, 5, { offerIds: ['voucher'] })] },
  used: { levels: [level('A free bowl', 6, 6, { offerIds: ['used'] })] },
  over: { levels: [level('A cold brew', 12, 4)], endTime: day(-20) },
  long: { levels: [level('A bag of beans', 20, 0)], endTime: day(9) },
};
const VOUCHERS: Vouchers = new Map([
  ['voucher', { status: 'active', endTime: day(5), canOpen: true }],
  ['used', { status: 'redeemed', redeemedAt: day(-1), canOpen: true }],
]);
const SIZES = [
  { width: 326, height: 620 },
  { width: 272, height: 424 },
];

export default function Rewards() {
  const database = useRealm();
  const { colors } = useTheme();
  const [seenUntil] = useState(() => new Date());
  useEffect(() => {
    database.write(() => {
      for (const [id, row] of Object.entries(REWARDS)) {
        const qualifiers = { issuestamps: { totalPrice: { $gte: 5 } } };
        const usual = { masterId: id, personId: 'p', brand: 'Morrowbean', qualifiers, endTime: day(40) };
        RewardModel.create(database, { ...usual, ...row, id });
      }
    });
  }, [database]);
  const rewards = useRealmQuery<Reward>('Reward', (all) => all.sorted('id'));
  const stamp = () =>
    database.write(() => {
      for (const reward of rewards) {
        const free = reward.levels[0]?.stamps.find(({ stamped }) => !stamped);
        if (free) Object.assign(free, { stamped: true, issuedAt: new Date() });
      }
    });
  return (
    <Section title="Stamp cards">
      <NavButton title="Stamp" onPress={stamp} />
      {SIZES.map((size) => (
        <ScrollView horizontal key={size.width} style={{ backgroundColor: colors.background.tertiary }}>
          {rewards.map((reward) => (
            <View key={reward.id} style={{ padding: 12 }}>
              <RewardCard
                reward={new RewardInstance(reward)}
                levelIndex={0}
                vouchers={VOUCHERS}
                now={new Date()}
                currency="SGD"
                {...size}
                isActive
                seenUntil={seenUntil}
                onVoucher={() => undefined}
              />
            </View>
          ))}
        </ScrollView>
      ))}
    </Section>
  );
}
