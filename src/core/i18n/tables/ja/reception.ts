import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '確認コードが届かない',
    supportEmailBody:
      'お世話になっております。\n\nログインしようとしていますが、確認コードが届きません。ご対応をお願いします。',
  },
};
