import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '전화번호 변경',
  value: '멤버십 카드와 혜택, 리워드를 한곳에',
  changeMobileSupportBody: '안녕하세요.\n\n계정의 전화번호를 바꾸고 싶은데 도움이 필요해요.\n\n새 전화번호: ',
  updateMobileInfo: '새 번호로 인증번호를 보내 드려요. 이전 번호를 쓰는 카드도 새 번호로 바뀌어요.',
  tellFriends: '친구들에게도 알려 주세요. 이전 번호로 보낸 선물은 그 번호를 새로 쓰는 사람에게 가요.',
  newNumber: '새 번호',
  sendCode: '인증번호 받기',
  mobileUpdated: '새 번호로 바꿨어요',
  mobileCardsUpdated_one: '카드 {{count}}장에도 반영했어요',
  mobileCardsUpdated_other: '카드 {{count}}장에도 반영했어요',
};
