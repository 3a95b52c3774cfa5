import type { Texts } from '../en/table';

export const me: Texts<'me'> = {
  editName: '名前を編集',
  imageLabel: 'プロフィール写真',
  editAvatar: 'プロフィール写真を変更',
};
