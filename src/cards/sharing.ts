/**
 * What a card's screen needs of sharing things with other people. The start of the app hands it in: cards
 * know neither the phone's contacts nor how a gift travels.
 */
export interface CardSharing {
  /** Takes back what its recipient has not accepted yet; the card is then the person's again. */
  cancelSharing(sharingId: string): Promise<{ readonly success: boolean }>;
  /** Fails without access to the contacts. */
  getContactByMobile(mobile: string): Promise<{ readonly imageUrl?: string } | undefined>;
}

declare module '@/core/services' {
  interface PartyServices {
    cardSharing: CardSharing;
  }
}
