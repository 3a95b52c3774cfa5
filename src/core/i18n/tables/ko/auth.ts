import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '전화번호 변경',
  value: '멤버십 카드와 혜택, 리워드를 한곳에',
  changeMobileSupportBody: '안녕하세요.\n\n계정의 전화번호를 변경하고 싶어 도움을 요청합니다.\n\n새 전화번호: ',
};
