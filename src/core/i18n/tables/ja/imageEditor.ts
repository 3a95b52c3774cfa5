import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {
  reset: '最初からやり直す',
  turn: '回転',
  changeShape: '形を変える',
  keepShape: '形を固定する',
  takeAgain: '撮り直す',
  chooseAgain: '別の写真を選ぶ',
  take: '写真を撮る',
  flashOn: 'フラッシュをオンにする',
  flashOff: 'フラッシュをオフにする',
  otherCamera: 'カメラを切り替える',
};
