import type { Texts } from '../en/table';

export const invoice: Texts<'invoice'> = {
  reminderMessage: 'Apakah Anda ingin data Anda di struk?',
  reminderSkip: 'Lanjutkan tanpa itu',
};
