import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: '写真',
  edit: '写真を調整',
  take: '写真を撮る',
  chooseFromGallery: '写真を選ぶ',
  remove: '写真を削除',
  unreadable: 'この画像は開けません。別の画像を選んでください。',
};
