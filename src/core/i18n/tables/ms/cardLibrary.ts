import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    'Helo,\n\nSaya tidak dapat menambah kad ini kerana sebahagian butirannya tiada.\n\nKad: {{cardId}}\nMasa: {{timestamp}}',
};
