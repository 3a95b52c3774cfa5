/** What flies from one screen to the next, above them all. */
import { CARD_GHOST } from '@/cards/presentation/CardGhost';
import { SharedElementOverlay } from '@/shared/ui/morph/SharedElementOverlay';

export const Flights = () => <SharedElementOverlay faces={CARD_GHOST} />;
