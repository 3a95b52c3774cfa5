import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: '請先簽到',
    message: '請先掃描二維碼簽到。',
  },
  cardFound: {
    title: '已找到卡片',
    message: '你的卡片已回到卡包。',
  },
  cardHeld: {
    title: '卡片已加入',
    message: '你的卡包裏已經有這張卡片。',
  },
  cardRefused: '無法加入卡片',
  inYourName: {
    code: '要讓此碼以你的名義操作嗎？',
    link: '要讓此連結以你的名義操作嗎？',
    page: '要讓此網頁以你的名義操作嗎？',
    read: '它想讀取你在 {{name}} 的資料。只有在信任來源時才同意。',
    change: '它想更改你在 {{name}} 的內容。只有在信任來源時才同意。',
    trust: '只有在信任來源時才同意。',
    prompt: '確認是你本人',
  },
  notByCodes: {
    title: '二維碼和連結不能執行此操作',
    message: '只有您本人要求時，Orvik 才會執行。',
  },
  toBeScanned: {
    title: '請用 Orvik 掃描此碼',
    message: '只有您在現場時才能使用。',
  },
  notYet: {
    title: '暫未提供',
    message: 'Orvik 暫時未支援此功能，稍後的更新將會加入。',
  },
  notFromOutside: {
    title: '無法開啟',
    message: '二維碼、連結和品牌網頁不能開啟 Orvik 的這個畫面。',
  },
  failures: {
    input: '請檢查你填寫的內容後再試一次',
    context: '無法載入所需資料，請再試一次。',
    rule: '目前無法進行這項操作',
    permission: '你沒有權限進行這項操作',
    network: '網絡連線失敗。請檢查網絡連線後再試一次。',
    system: '系統發生錯誤，請稍後再試。',
  },
};
