import type { Card } from '@/data/records/cards/card';
import { ShareMode, type Sharing } from '@/data/records/person/sharing';

type GivenAway = Pick<Card, 'state' | 'sharings'>;

const timeOf = ({ createdAt }: Sharing): number => createdAt.getTime();

/**
 * The gift that the card is now, among older invitations and gifts that were taken back. Absent also when it
 * was sent from another phone and has not arrived here yet.
 */
export function findTransfer({ sharings }: GivenAway): Sharing | undefined {
  return [...sharings]
    .filter(
      ({ mode, when, deletedAt }) => mode === ShareMode.TRANSFER && !when?.cancelled && !when?.declined && !deletedAt,
    )
    .sort((one, other) => timeOf(other) - timeOf(one))[0];
}
