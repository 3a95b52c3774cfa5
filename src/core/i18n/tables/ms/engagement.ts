import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}} berkongsi kad dengan anda' },
  dialogs: { joinAndGet: 'Sertai dan dapatkan' },
};
