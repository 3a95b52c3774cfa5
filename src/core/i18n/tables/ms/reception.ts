import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: 'Kod pengesahan tidak diterima',
    supportEmailBody: 'Helo,\n\nSaya cuba log masuk, tetapi kod pengesahan tidak sampai. Sila bantu saya.',
  },
};
