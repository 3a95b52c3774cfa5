import type { Texts } from '../en/table';

export const reception: Texts<'reception'> = {
  phoneVerification: {
    supportTopic: '인증 코드가 오지 않음',
    supportEmailBody: '안녕하세요.\n\n로그인하려고 하는데 인증 코드가 오지 않습니다. 도와주세요.',
  },
};
