import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '更改電話號碼',
  value: '會員卡、優惠及獎賞，盡在一處',
  changeMobileSupportBody: '你好：\n\n我想更改賬戶的電話號碼，需要你的協助。\n\n我的新號碼：',
  updateMobileInfo: '我們會向你的新號碼發送驗證碼。使用舊號碼的卡片會自動更新。',
  tellFriends: '也請告訴你的朋友：他們送到舊號碼的東西，會到該號碼的新主人手中。',
  newNumber: '新號碼',
  sendCode: '發送驗證碼',
  mobileUpdated: '你的新號碼已生效',
  mobileCardsUpdated_one: '{{count}} 張卡片亦已更新',
  mobileCardsUpdated_other: '{{count}} 張卡片亦已更新',
};
