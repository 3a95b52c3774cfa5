import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {
  reset: '重新开始',
  turn: '旋转',
  changeShape: '更改形状',
  keepShape: '保持形状',
  takeAgain: '重新拍照',
  chooseAgain: '选择其他照片',
  take: '拍照',
  flashOn: '打开闪光灯',
  flashOff: '关闭闪光灯',
  otherCamera: '切换摄像头',
};
