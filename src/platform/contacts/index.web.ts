/** A browser has no address book: this plays one, with the ways in which people write numbers down. */
import { permissions } from '../permissions/index.web';
import { onReset } from '../standIns/resets';
import type { AddressBook, PhoneContact } from './types';

type Phone = readonly [label: string, number: string];

const person = (givenName: string, familyName: string, ...phones: readonly Phone[]): PhoneContact => ({
  id: `${givenName}-${familyName}`.toLowerCase(),
  givenName,
  familyName,
  phones: phones.map(([label, number]) => ({ label, number })),
});

const PLAYED: readonly PhoneContact[] = [
  { ...person('Priya', 'Raman', ['mobile', '9123 4567']), emails: ['priya@mail.example'] },
  person('Mira', 'Tan', ['mobile', '+65 8123 4567']),
  person('Kenji', 'Arai', ['work', '+81 3-1234-5678'], ['mobile', '+81 90-1234-5678'], ['home', '+65 8111 2222']),
  person('Emil', 'Brandt', ['mobile', '+49 1512 3456789']),
  person('Noor', 'Aziz', ['mobile', '+60 12-345 6789']),
  // The same friend once more, from another address book.
  person('Noor', '(gym)', ['mobile', '0060123456789']),
  person('Sora', 'Sora', ['mobile', '+82 10-2000-0000']),
  person('Town', 'Library', ['main', '6332 3255']),
  person('', 'Grandma', ['home', '+65 9000 0001']),
  person('No', 'Number'),
];

let contacts = PLAYED;

export const addressBook: AddressBook = {
  async read() {
    const status = await permissions.check('contacts');
    if (status !== 'granted' && status !== 'limited') throw new Error('Missing permission to read contacts');
    return contacts;
  },
};

export const contactControls = {
  /** Whom the phone's address book has from now on. */
  setContacts(next: readonly PhoneContact[]): void {
    contacts = next;
  },
};

onReset(() => {
  contacts = PLAYED;
});
