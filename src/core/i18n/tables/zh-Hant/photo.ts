import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: '你的照片',
  edit: '調整照片',
  take: '拍照',
  chooseFromGallery: '選擇照片',
  remove: '移除照片',
  unreadable: '無法開啟此圖片，請選擇其他圖片。',
};
