import type { CardSharing } from '@/cards/sharing';
import { ShareWidget } from '@/sharing/shareWidget';
import type { Area } from './area';
import { showComing } from './coming/modal';

/** Gifts are neither taken back nor looked up among the contacts. */
const cardSharing: CardSharing = {
  cancelSharing: async () => ({ success: false }),
  getContactByMobile: async () => undefined,
};

export const sharing = {
  services: { cardSharing: () => cardSharing },
  widgets: { share: () => ShareWidget },
  modals: { share: (request) => showComing(request), sharingHistory: (request) => showComing(request) },
} satisfies Area;
