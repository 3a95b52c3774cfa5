import { onReset } from '../standIns/resets';
import type { StoreReview } from './types';

/** Browsers have no store; a test may give them one. */
let hasStore = false;
let requests = 0;

export const storeReview: StoreReview = {
  isAvailable: async () => hasStore,
  async request() {
    requests += 1;
  },
};

export const storeReviewControls = {
  offerStoreReview(): void {
    hasStore = true;
  },
  storeReviewRequests: (): number => requests,
};

onReset(() => {
  hasStore = false;
  requests = 0;
});
