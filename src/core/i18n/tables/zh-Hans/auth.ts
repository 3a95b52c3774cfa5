import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改手机号码',
  value: '会员卡、优惠和奖赏，尽在一处',
  changeMobileSupportBody: '您好：\n\n我想更改账户的手机号，需要您的帮助。\n\n我的新号码：',
};
