import type { Texts } from '../en/table';

export const sharing: Texts<'sharing'> = {
  remind: '提醒',
  shareMore: '分享给更多人',
  waitingForAcceptance: '等待对方接受',
  recall: '收回',
  recallTitle: '要收回吗？',
  recallCardMessage: '收回后，{{name}}将无法再接受此卡。',
  recallFailed: '无法收回此卡，请稍后重试。',
  title: '分享',
  messages: { transfer: { item: '{{recipientName}}，您好！您的{{name}}正在 Orvik 等您领取：{{url}}' } },
  fallbackRecipient: '对方',
  callPrompt: '致电{{name}}',
  notYet: '暂时还不能送给他人。',
};
