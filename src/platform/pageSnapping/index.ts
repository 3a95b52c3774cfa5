import type { PageSnapping } from './types';

export const pageSnapping: PageSnapping = {
  page: {},
  scrollTo: (offsets) => ({
    snapToOffsets: [...offsets],
    disableIntervalMomentum: true,
    decelerationRate: 'fast',
  }),
};
