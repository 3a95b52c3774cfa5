import type { Texts } from '../en/table';

export const engagement: Texts<'engagement'> = {
  zarbo: {
    atBrand: '{{avatarName}}에서',
    sharedOffer: '{{name}}님이 혜택을 공유했어요',
    sharedTicket: '{{name}}님이 보낸 티켓이 기다리고 있어요',
    sharedCard: '{{name}}님이 카드를 공유했어요',
    sharedStamps: '{{name}}님이 스탬프를 나눠 줬어요',
    shared: '{{name}}님이 무언가를 공유했어요',
  },
  dialogs: {
    specialOffer_other: '새로운 혜택이 {{count}}개 있어요',
    specialOffer_one: '새로운 혜택이 있어요',
    earnedStamps_other: '새 스탬프를 {{count}}개 받았어요',
    earnedStamps_one: '새 스탬프를 받았어요',
    joinAndGet: '가입하고 받으세요',
    newCard: '새 카드가 도착했어요',
    addToMyCards: '내 카드에 추가',
    notNow: '나중에 할게요',
    notification: '새 소식이 있어요',
  },
  rating: {
    title: '앱을 평가해 주세요',
    message: '사용해 보니 어떠셨어요?',
    improveTitle: '더 좋아지도록 도와주세요',
    improveMessage: '의견을 소중히 들을게요',
    placeholder: '어떤 점을 고치면 좋을지 알려 주세요',
    stars_other: '별 {{count}}개',
    stars_one: '별 {{count}}개',
  },
};
