export const me = {
  editName: 'Edit name',
  imageLabel: 'Profile picture',
  editAvatar: 'Change profile picture',
};
