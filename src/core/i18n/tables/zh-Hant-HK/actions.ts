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
    trust: '只有在信任來源時才同意。',
    prompt: '確認是你本人',
  },
  questions: {
    there: {
      title: '你在{{place}}嗎？',
      message: '{{brand}}會得知此事。',
      spot: '你的訂單會送到「{{spot}}」。',
    },
    shift: {
      begin: '要在{{place}}開始上班嗎？',
      end: '要在{{place}}下班嗎？',
      message: '{{brand}}會記錄時間。',
    },
    order: {
      title: '要將訂單載入購物袋嗎？',
      message: '內容由{{brand}}決定。你暫時毋須付款。',
    },
    offer: {
      title: '現在使用「{{offer}}」嗎？',
      message: '它會在{{brand}}記為已使用，而且不能還原。',
    },
    act: {
      code: '要讓此二維碼在{{brand}}代你操作嗎？',
      link: '要讓此連結在{{brand}}代你操作嗎？',
      notification: '要讓此通知在{{brand}}代你操作嗎？',
      page: '要讓此網頁在{{brand}}代你操作嗎？',
      message: '它會以你的名義向{{host}}發送請求。Orvik 無法得知結果如何。',
    },
    leave: {
      title: '要離開 Orvik 嗎？',
      code: '此二維碼會開啟其他應用程式：{{address}}',
      link: '此連結會開啟其他應用程式：{{address}}',
      notification: '此通知會開啟其他應用程式：{{address}}',
      page: '此網頁會開啟其他應用程式：{{address}}',
    },
    copy: '要複製這段文字嗎？',
    give: '要將你複製的內容交給{{brand}}嗎？',
    calendar: '要將「{{title}}」加入日曆嗎？',
    tag: {
      write: { title: '要寫入此標籤嗎？', message: '「{{text}}」會取代標籤上的內容。' },
      lock: {
        title: '要鎖定此標籤嗎？',
        message: '只有{{brand}}知道密碼。沒有密碼，任何人都無法再更改此標籤。',
      },
      unlock: { title: '要解鎖此標籤嗎？', message: '之後任何人都可以更改它。' },
    },
    quote: '「{{text}}」',
  },
  saidBy: {
    code: '這是二維碼的內容，不是 Orvik 說的',
    link: '這是連結的內容，不是 Orvik 說的',
    notification: '這是通知的內容，不是 Orvik 說的',
    page: '這是網頁的內容，不是 Orvik 說的',
  },
  unknownPage: '某網頁',
  identify: '{{brand}}想確認是你本人',
  notByCodes: {
    title: '二維碼和連結不能執行此操作',
    message: '只有你本人要求時，Orvik 才會執行。',
  },
  notByNotifications: '通知不能執行此操作',
  toBeScanned: {
    title: '請用 Orvik 掃描此碼',
    message: '只有你在現場時才能使用。',
  },
  notYet: {
    title: '暫未提供',
    message: 'Orvik 暫時未支援此功能，稍後的更新將會加入。',
  },
  notFromOutside: {
    title: '無法開啟',
    message: '請在應用程式中自行開啟 Orvik 的這個畫面。',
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
