import type { Bag } from '../../bag';
import type { BagService } from '../../bagService';

/** What each section of the bag works with. */
export interface SectionProps {
  readonly bag: Bag;
  readonly bags: BagService;
  readonly cardId: string;
  readonly refresh: () => Promise<void>;
  readonly disabled: boolean;
}
