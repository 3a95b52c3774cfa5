/** The store's own question for a rating. Whether it is shown, and what the person answers, nobody is told. */
export interface StoreReview {
  isAvailable(): Promise<boolean>;
  request(): Promise<void>;
}
