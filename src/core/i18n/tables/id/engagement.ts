import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}} membagikan kartu untukmu' },
  dialogs: { joinAndGet: 'Bergabung dan dapatkan' },
};
