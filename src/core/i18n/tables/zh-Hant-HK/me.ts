import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '編輯姓名',
  imageLabel: '個人頭像',
  editAvatar: '編輯個人頭像',
  memberSince: '{{year}} 年加入',
  memberFor_one: '已加入 {{count}} 年',
  memberFor_other: '已加入 {{count}} 年',
  photoOf: '{{name}}的個人頭像',
  zoomHint: '向下拖動可放大',
  paymentMethods: '付款方式',
  regions: '「探索」中的國家和地區',
  accountHint: '電話號碼、說明、登出',
  arriving: '你的個人資料很快便會在此顯示。',
};
