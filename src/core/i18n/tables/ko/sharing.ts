import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: '다시 알리기',
  shareMore: '더 많은 사람과 공유',
  waitingForAcceptance: '수락을 기다리는 중',
  recall: '회수',
  recallTitle: '회수할까요?',
  recallCardMessage: '회수하면 {{name}}님은 이 카드를 받을 수 없어요.',
  recallFailed: '카드를 회수하지 못했어요. 나중에 다시 시도해 주세요.',
  title: '공유',
  messages: { transfer: { item: '{{recipientName}}님, {{name}} 카드가 Orvik에서 기다리고 있어요: {{url}}' } },
  fallbackRecipient: '받는 사람',
  callPrompt: '{{name}}님에게 전화',
  notYet: '아직 선물할 수 없어요.',
};
