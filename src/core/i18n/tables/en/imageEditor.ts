export const imageEditor = {
  reset: 'Start over',
  turn: 'Turn',
  changeShape: 'Change the shape',
  keepShape: 'Keep the shape',
  takeAgain: 'Take another photo',
  chooseAgain: 'Choose another photo',
  take: 'Take photo',
  flashOn: 'Flash on',
  flashOff: 'Flash off',
  otherCamera: 'Switch camera',
};
