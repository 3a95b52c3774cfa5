import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '계정',
  delete: '계정 삭제',
  logout: '로그아웃',
  support: '고객 지원',
  deleteRequestBody:
    '안녕하세요.\n\n계정을 삭제해 주세요. 아직 다음 멤버십이 남아 있어요.\n\n{{memberships}}\n\n감사합니다.',
  noPhone: '전화번호 없음',
  verified: '인증됨',
  network: '연결',
  online: '온라인',
  offline: '오프라인',
  appSettings: '앱 설정',
  logoutConfirm: '로그아웃할까요?',
  appVersion: '버전 {{version}}',
  noData: '아직 정보를 불러오지 못했어요.',
  confirmDelete: '계정을 삭제할까요?',
  confirmDeleteMessage: '카드와 혜택 등 Orvik에 보관한 모든 내용이 영구적으로 삭제돼요.',
  leaving: '계정과 함께 삭제되는 항목',
  requiresVerification: '아직 유효한 멤버십이 있어요',
  activeMemberships: '저희에게 알려 주세요. 멤버십을 먼저 정리한 뒤 계정을 삭제해 드릴게요.',
  requestDelete: '삭제 요청',
  notChecked: '멤버십을 확인하지 못해 아무것도 삭제하지 않았어요.',
  openPayment: '아직 완료되지 않은 결제가 있어요. 몇 분 뒤에 다시 시도해 주세요.',
};
