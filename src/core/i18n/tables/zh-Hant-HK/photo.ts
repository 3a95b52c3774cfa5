import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: '你的相片',
  edit: '調整相片',
  take: '拍照',
  chooseFromGallery: '選擇相片',
  remove: '移除相片',
  unreadable: '無法開啟此圖片，請選擇其他圖片。',
};
