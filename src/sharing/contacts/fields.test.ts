import { normalizeContact, validateContact } from './fields';

it.each([
  { contact: { name: 'x'.repeat(101) }, errors: [/^Name cannot exceed 100/, /^Contact must have at least one/] },
  { contact: { mobile: '+0123', email: 'noor@mail' }, errors: [/mobile number format/, /email format/] },
  { contact: { personId: 'p' }, errors: [] },
  { contact: { mobile: '+65 9123 4567' }, errors: [] },
])('finds $errors in $contact', ({ contact, errors }) => {
  expect(validateContact(contact).errors).toEqual(errors.map((error) => expect.stringMatching(error)));
});

it('writes whom one can reach in one way', () => {
  const { normalized, changes } = normalizeContact({
    ...{ mobile: '(65) 9123-4567', email: ' Noor@Mail.example', name: ' Noor   Aziz ', personId: 'p' },
  });
  expect(normalized).toEqual({
    ...{ mobile: '6591234567', email: 'noor@mail.example', name: 'Noor Aziz', personId: 'p' },
  });
  expect(changes).toHaveLength(3);
});
