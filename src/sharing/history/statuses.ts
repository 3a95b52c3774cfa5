/** How far each of a card's shares has come. */
import type { Sharing } from '@/data/records/person/sharing';
import type { SemanticRole } from '@/shared/ui/theme/roles';

/** What came last counts first. */
const ENDINGS = ['cancelled', 'declined', 'activated', 'registered', 'accepted', 'received'] as const;
type ShareStatus = (typeof ENDINGS)[number] | 'sent';

export const statusOf = ({ when }: Pick<Sharing, 'when'>): ShareStatus =>
  ENDINGS.find((event) => when?.[event]) ?? 'sent';

/** Can still be accepted, and taken back. */
export const isOpen = (status: ShareStatus): boolean => status === 'sent' || status === 'received';

export function colorOf(status: ShareStatus): SemanticRole | 'brand' {
  if (isOpen(status)) return 'brand';
  return status === 'cancelled' || status === 'declined' ? 'error' : 'success';
}
