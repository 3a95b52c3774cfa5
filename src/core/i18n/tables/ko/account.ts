import type { Texts } from '../en/table';

export const account: Texts<'account'> = {
  title: '계정',
  delete: '계정 삭제',
  logout: '로그아웃',
  support: '고객 지원',
  deleteRequestBody:
    '안녕하세요.\n\n계정 삭제를 요청합니다. 아직 다음 멤버십이 남아 있습니다.\n\n{{memberships}}\n\n감사합니다.',
};
