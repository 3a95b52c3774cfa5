/** What somebody gets for joining a brand. */
import { translateEntity } from '@/core/i18n/translateEntity';
import type { CardMaster } from '@/data/records/cards/cardMaster';

export interface WelcomeOffer {
  readonly name?: string;
  readonly summary?: string;
  readonly imageUrl?: string;
}

/** Nothing without a picture: an invitation without one speaks of the brand alone. */
export function deriveZarboWelcomeOffer(
  master: Pick<CardMaster, 'welcomeOffer'> | null | undefined,
): WelcomeOffer | undefined {
  const offer = master?.welcomeOffer;
  const imageUrl = offer?.images?.[0]?.url;
  if (!offer || !imageUrl) return undefined;
  const [name, summary] = [translateEntity(offer, 'name'), translateEntity(offer, 'description')];
  return { name: name ?? undefined, summary: summary ?? '', imageUrl };
}

/** The name, else the first sentence of the summary's first line. */
export function getOfferText({ name, summary = '' }: WelcomeOffer): string {
  const [line = ''] = summary.split('\n');
  return name || (line.split('.')[0] ?? '').trim();
}
