import type { Texts } from '../en/table';

export const auth: Texts<'auth'> = {
  updateMobile: '變更手機號碼',
  value: '會員卡、優惠與獎賞，一處搞定',
  changeMobileSupportBody: '您好：\n\n我想變更帳號的手機號碼，需要你的協助。\n\n我的新號碼：',
  updateMobileInfo: '我們會傳送驗證碼到你的新號碼。使用舊號碼的卡片會自動更新。',
  tellFriends: '也請告訴你的朋友：他們送到舊號碼的東西，會到該號碼的新主人手中。',
  newNumber: '新號碼',
  sendCode: '傳送驗證碼',
  mobileUpdated: '你的新號碼已生效',
  mobileCardsUpdated_one: '{{count}} 張卡片也已更新',
  mobileCardsUpdated_other: '{{count}} 張卡片也已更新',
};
