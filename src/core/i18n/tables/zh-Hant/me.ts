import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '編輯姓名',
  imageLabel: '大頭貼照',
  editAvatar: '編輯大頭貼照',
  memberSince: '{{year}} 年加入',
  memberFor_one: '已加入 {{count}} 年',
  memberFor_other: '已加入 {{count}} 年',
  photoOf: '{{name}}的大頭貼照',
  zoomHint: '向下拖曳可放大',
  paymentMethods: '付款方式',
  regions: '「探索」中的國家和地區',
  accountHint: '手機號碼、說明、登出',
  arriving: '你的個人資料很快就會顯示在這裡。',
};
