import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '收不到驗證碼',
    supportEmailBody: '你好：\n\n我正在登入，但一直收不到驗證碼，請協助我。',
  },
};
