/** The gallery's pages, each in the folder of what it shows. */
import type { ComponentType } from 'react';

export const GALLERY_PAGES: Readonly<Record<string, () => Promise<{ default: ComponentType }>>> = {
  kit: () => import('@/shared/ui/gallery/Kit'),
  controls: () => import('@/shared/ui/gallery/Controls'),
  headers: () => import('@/shared/ui/gallery/Headers'),
  web: () => import('@/shared/ui/gallery/Web'),
  forms: () => import('@/forms/gallery/Forms'),
  special: () => import('@/forms/gallery/Special'),
  inputs: () => import('@/forms/gallery/Inputs'),
  cards: () => import('@/cards/gallery/Faces'),
  sales: () => import('@/cards/purchase/gallery/Sales'),
  faceChoice: () => import('@/cards/gallery/FaceChoice'),
  flights: () => import('@/cards/gallery/Flights'),
  library: () => import('@/cards/library/gallery/Library'),
  steps: () => import('@/cards/gallery/Steps'),
  registration: () => import('@/cards/registration/gallery/Registration'),
  widgets: () => import('@/widgets/gallery/Widgets'),
  balance: () => import('@/cards/balance/gallery/Balance'),
  offers: () => import('@/offers/gallery/Offers'),
  payments: () => import('@/payments/gallery/Payments'),
  rewards: () => import('@/rewards/gallery/Rewards'),
  scanning: () => import('@/scanning/gallery/Scanning'),
  messages: () => import('@/messages/gallery/Messages'),
  engagement: () => import('@/engagement/gallery/Engagement'),
  applets: () => import('@/applets/gallery/Applets'),
  pictures: () => import('@/media/gallery/Pictures'),
};
