import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: '未能開啟此頁面',
  shareTitle: '分享此頁面',
  shareMessage: '看看這個：{{url}}',
  share: '分享',
  openOutside: '以瀏覽器開啟',
  hideToolbar: '隱藏工具列',
  holdToClose: '長按即可關閉',
  startPage: '起始頁',
  bagWithCount: '購物袋，{{count}} 件',
};
