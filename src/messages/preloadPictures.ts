import type { Message } from '@/data/records/message';
import { preloadImages } from '@/shared/ui/images/preloadImages';

/** Those that messages show before anything of their pages is there: their covers, and who has written. */
export function preloadPictures(messages: readonly Message[], priority?: 'high'): void {
  const addresses = messages.flatMap(({ preview, sender }) => [preview, sender?.logo].flatMap((uri) => uri || []));
  preloadImages(addresses.map((uri) => ({ source: { uri }, priority })));
}
