import type { Texts } from '../en/table';

export const invoice: Texts<'invoice'> = {
  reminderMessage: 'Mahukah butiran anda pada resit?',
  reminderSkip: 'Teruskan tanpanya',
};
