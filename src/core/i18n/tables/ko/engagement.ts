import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '{{avatarName}}에서',
    sharedOffer: '{{name}}님이 혜택을 공유했어요',
    sharedCard: '{{name}}님이 카드를 공유했어요',
    sharedStamps: '{{name}}님이 스탬프를 나눠 줬어요',
  },
  dialogs: {
    specialOffer_other: '새로운 혜택이 {{count}}개 있어요',
    specialOffer_one: '새로운 혜택이 있어요',
    earnedStamps_other: '새 스탬프를 {{count}}개 받았어요',
    earnedStamps_one: '새 스탬프를 받았어요',
    joinAndGet: '가입하고 받으세요',
  },
};
