/**
 * The card that was edited last, for its own screen: when the change shows on the card's back, that screen
 * turns the card over as it comes into view again.
 */
export const cardEditFlipIntent: { cardId: string | null; didChangeBackFields: boolean } = {
  cardId: null,
  didChangeBackFields: false,
};

/** Whether the card is to be turned; asked once for each edit. What is meant for another card stays. */
export function takeFlipIntent(cardId: string): boolean {
  const { cardId: editedId, didChangeBackFields } = cardEditFlipIntent;
  if (editedId !== cardId) return false;
  cardEditFlipIntent.cardId = null;
  cardEditFlipIntent.didChangeBackFields = false;
  return didChangeBackFields;
}
