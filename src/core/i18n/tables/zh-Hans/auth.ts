import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改手机号码',
  value: '会员卡、优惠和奖赏，尽在一处',
};
