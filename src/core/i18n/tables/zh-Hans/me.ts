import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '编辑姓名',
  imageLabel: '头像',
  editAvatar: '编辑头像',
  memberSince: '{{year}} 年加入',
  memberFor_one: '已加入 {{count}} 年',
  memberFor_other: '已加入 {{count}} 年',
  photoOf: '{{name}}的头像',
  zoomHint: '向下拖动可放大',
  paymentMethods: '付款方式',
  regions: '“发现”中的国家和地区',
  accountHint: '手机号码、帮助、退出登录',
  arriving: '您的资料马上就会显示在这里。',
};
