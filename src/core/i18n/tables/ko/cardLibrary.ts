import type { Texts } from '../en/table';

export const cardLibrary: Texts<'cardLibrary'> = {
  dataMissingSupportBody:
    '안녕하세요.\n\n일부 정보가 없어서 이 카드를 추가할 수 없습니다.\n\n카드: {{cardId}}\n시간: {{timestamp}}',
};
