import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '收不到验证码',
    supportEmailBody: '您好：\n\n我正在登录，但一直收不到验证码。请帮帮我。',
  },
};
