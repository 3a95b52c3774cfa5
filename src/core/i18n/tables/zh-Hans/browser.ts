import type { Texts } from '../en/table';

export const browser: Texts<'browser'> = {
  loadError: '无法打开此页面',
  shareTitle: '分享此页面',
  shareMessage: '看看这个：{{url}}',
  share: '分享',
  openOutside: '在浏览器中打开',
  hideToolbar: '隐藏工具栏',
  holdToClose: '长按即可关闭',
  startPage: '起始页',
  bagWithCount: '购物袋，{{count}} 件',
};
