import type { Texts } from '../en/table';

export const reminders: Texts<'reminders'> = {
  calendar: {
    added: 'Ditambah ke kalendar anda',
    minutes: 'Anda akan diingatkan {{time}} minit sebelumnya.',
  },
};
