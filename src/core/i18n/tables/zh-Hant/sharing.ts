import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: '提醒',
  shareMore: '分享給更多人',
  waitingForAcceptance: '等待對方接受',
  recall: '收回',
  recallTitle: '要收回嗎？',
  recallCardMessage: '收回後，{{name}}將無法再接受此卡。',
  recallFailed: '無法收回此卡，請稍後再試。',
  title: '分享',
  messages: { transfer: { item: '{{recipientName}}，您好！你的{{name}}正在 Orvik 等你領取：{{url}}' } },
  fallbackRecipient: '對方',
  callPrompt: '致電{{name}}',
  notYet: '暫時還不能送給別人。',
};
