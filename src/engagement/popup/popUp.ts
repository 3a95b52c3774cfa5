/** What a pop-up shows, and what its buttons do. */
import type { PlainObject } from '@/core/util/objects';
import type { BrandStyle } from '@/shared/ui/theme/theme';

interface Somebody {
  readonly name: string;
  readonly imageUrl?: string;
}

export interface PopUpButton {
  readonly text: string;
  /** When the pop-up has gone from the eye. */
  readonly onPress: () => Promise<void>;
  /** The screen that opens then. */
  readonly leadsTo?: { readonly route: string; readonly params: PlainObject; readonly directNav?: boolean };
}

export interface PopUp {
  readonly kind: 'card' | 'offer' | 'reward' | 'other';
  readonly contentId?: string;
  readonly masterId?: string;
  readonly brandStyle?: BrandStyle;
  readonly brand: Somebody;
  /** Whoever gives it, in place of the brand. */
  readonly sharer?: Somebody;
  readonly title?: string;
  readonly picture?: string;
  /** What it is worth, in words. */
  readonly value?: string;
  /** So many offers or stamps. */
  readonly amount: number;
  /** What comes with joining: in words, as a picture or both. */
  readonly welcomeOffer?: Somebody;
  readonly issuedAt?: Date;
  /** The main one, and one that puts it off. */
  readonly buttons: readonly PopUpButton[];
}
