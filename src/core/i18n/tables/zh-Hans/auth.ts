import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改手机号码',
  value: '会员卡、优惠和奖赏，尽在一处',
  changeMobileSupportBody: '您好：\n\n我想更改账户的手机号码，需要您的帮助。\n\n我的新号码：',
  updateMobileInfo: '我们会向您的新号码发送验证码。使用旧号码的卡片将自动更新。',
  tellFriends: '也请告诉您的朋友：他们送到旧号码的东西，会到该号码的新主人手中。',
  newNumber: '新号码',
  sendCode: '发送验证码',
  mobileUpdated: '您的新号码已生效',
  mobileCardsUpdated_one: '{{count}} 张卡片也已更新',
  mobileCardsUpdated_other: '{{count}} 张卡片也已更新',
};
