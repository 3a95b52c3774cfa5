import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '이름 편집',
  imageLabel: '프로필 사진',
  editAvatar: '프로필 사진 편집',
  memberSince: '{{year}}년부터 회원',
  memberFor_one: '회원 {{count}}년째',
  memberFor_other: '회원 {{count}}년째',
  photoOf: '{{name}}님의 프로필 사진',
  zoomHint: '아래로 끌면 크게 볼 수 있어요',
  paymentMethods: '결제 수단',
  regions: '둘러보기 국가 및 지역',
  accountHint: '전화번호, 도움말, 로그아웃',
  arriving: '곧 프로필이 여기에 표시돼요.',
};
