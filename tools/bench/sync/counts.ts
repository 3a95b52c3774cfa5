/**
 * How many records there are of each model; the backend calls them so. Apart from the world itself,
 * whose files read where the backend is when they are loaded: the app's side only knows that later.
 */
export const COUNTS = {
  cardmaster: 1000,
  merchant: 1000,
  card: 400,
  offer: 2600,
  reward: 400,
  message: 1600,
  placelist: 100,
  place: 2900,
} as const;
