import type { Offer } from '@/data/records/offers/offer';

/** An offer as far as a rule reads it: an active one without any limit. */
export const givenOffer = (more: Partial<Offer> | Record<string, unknown> = {}): Offer =>
  ({
    id: 'offer',
    masterId: 'template',
    kind: 'discount',
    state: 'active',
    images: [],
    sharings: [],
    shareModes: [],
    startTime: null,
    endTime: null,
    activeTime: null,
    when: {},
    options: null,
    createdAt: new Date('2026-01-01T00:00:00Z'),
    ...more,
  }) as unknown as Offer;
