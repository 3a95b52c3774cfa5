export interface PhoneContact {
  readonly id: string;
  readonly givenName: string;
  readonly familyName: string;
  /** As the person has typed them, with the labels of the phone. */
  readonly phones: readonly { readonly label: string; readonly number: string }[];
  readonly emails?: readonly string[];
  readonly imageUrl?: string;
}

/** The phone's address book. Fails without the contacts permission. */
export interface AddressBook {
  read(): Promise<readonly PhoneContact[]>;
}
