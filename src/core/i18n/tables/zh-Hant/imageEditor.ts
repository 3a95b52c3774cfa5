import type { Texts } from '../en/table';

export const imageEditor: Texts<'imageEditor'> = {
  reset: '重新開始',
  turn: '旋轉',
  changeShape: '變更形狀',
  keepShape: '保持形狀',
  takeAgain: '重新拍照',
  chooseAgain: '選擇其他照片',
  take: '拍照',
  flashOn: '開啟閃光燈',
  flashOff: '關閉閃光燈',
  otherCamera: '切換相機',
};
