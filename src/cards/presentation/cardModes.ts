/** How a card is shown. Only a full one can be turned over. */
export const CardMode = { IMAGE: 'image', FRONT: 'front', BACK: 'back', FULL: 'full' } as const;
export type CardMode = (typeof CardMode)[keyof typeof CardMode];
