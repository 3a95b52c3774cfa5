import type { Texts } from '../en/table';

export const photo: Texts<'photo'> = {
  selectSource: '您的照片',
  edit: '调整照片',
  take: '拍照',
  chooseFromGallery: '选择照片',
  remove: '移除照片',
  unreadable: '无法打开此图片，请选择其他图片。',
};
