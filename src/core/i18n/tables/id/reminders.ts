import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: 'Ditambahkan ke kalender Anda',
    minutes: 'Anda akan diingatkan {{time}} menit sebelumnya.',
  },
};
