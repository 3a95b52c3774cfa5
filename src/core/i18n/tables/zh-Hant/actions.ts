import type { Texts } from '../en/table';

export const actions: Texts<'actions'> = {
  checkInFirst: {
    title: '請先報到',
    message: '請先掃描 QR Code 報到。',
  },
  cardFound: {
    title: '找到卡片了',
    message: '你的卡片已回到卡包。',
  },
  cardHeld: {
    title: '卡片已加入',
    message: '你的卡包裡已經有這張卡片。',
  },
  cardRefused: '無法加入卡片',
  inYourName: {
    code: '要讓這個 QR Code 以你的名義操作嗎？',
    link: '要讓這個連結以你的名義操作嗎？',
    page: '要讓這個網頁以你的名義操作嗎？',
    read: '它想讀取你在 {{name}} 的資料。只有在信任來源時才同意。',
    change: '它想更改你在 {{name}} 的內容。只有在信任來源時才同意。',
    trust: '只有在信任來源時才同意。',
    prompt: '確認是你本人',
  },
  notByCodes: {
    title: 'QR 碼和連結無法執行此操作',
    message: '只有您本人要求時，Orvik 才會執行。',
  },
  toBeScanned: {
    title: '請用 Orvik 掃描此碼',
    message: '只有您在現場時才能使用。',
  },
  notYet: {
    title: '尚未開放',
    message: 'Orvik 目前還不支援這項功能，之後的更新會加入。',
  },
  notFromOutside: {
    title: '無法開啟',
    message: 'QR Code、連結和品牌網頁無法開啟 Orvik 的這個畫面。',
  },
  failures: {
    input: '請檢查你填寫的內容後再試一次',
    context: '無法載入所需資訊，請再試一次。',
    rule: '目前無法進行這項操作',
    permission: '你沒有進行這項操作的權限',
    network: '網路連線失敗。請檢查網路連線後再試一次。',
    system: '系統發生錯誤，請稍後再試。',
  },
};
