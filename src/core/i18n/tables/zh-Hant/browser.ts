import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: '無法開啟這個頁面',
  shareTitle: '分享這個頁面',
  shareMessage: '看看這個：{{url}}',
  share: '分享',
  openOutside: '在瀏覽器中開啟',
  hideToolbar: '隱藏工具列',
  holdToClose: '長按即可關閉',
  startPage: '起始頁',
  bagWithCount: '購物袋，{{count}} 件',
};
