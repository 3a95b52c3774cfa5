import { Contact, ContactField } from 'expo-contacts';
import type { AddressBook } from './types';

const FIELDS = [
  ContactField.GIVEN_NAME,
  ContactField.FAMILY_NAME,
  ContactField.PHONES,
  ContactField.EMAILS,
  ContactField.THUMBNAIL,
] as const;

export const addressBook: AddressBook = {
  async read() {
    const contacts = await Contact.getAllDetails(FIELDS);
    return contacts.map(({ id, givenName, familyName, phones, emails, thumbnail }) => ({
      id,
      givenName: givenName ?? '',
      familyName: familyName ?? '',
      phones: (phones ?? []).map(({ label, number }) => ({ label: label ?? '', number: number ?? '' })),
      emails: (emails ?? []).flatMap(({ address }) => address ?? []),
      imageUrl: thumbnail ?? undefined,
    }));
  },
};
