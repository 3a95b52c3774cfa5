export const photo = {
  selectSource: 'Your photo',
  edit: 'Adjust photo',
  take: 'Take a photo',
  chooseFromGallery: 'Choose a photo',
  remove: 'Remove photo',
  unreadable: "This picture can't be opened. Please choose another one.",
};
