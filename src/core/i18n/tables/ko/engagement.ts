import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: { sharedCard: '{{name}}님이 카드를 공유했어요' },
  dialogs: { joinAndGet: '가입하고 받으세요' },
};
