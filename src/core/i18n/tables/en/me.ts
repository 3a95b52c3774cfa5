export const me = {
  editName: 'Edit name',
  imageLabel: 'Profile picture',
  editAvatar: 'Edit profile picture',
  memberSince: 'Member since {{year}}',
  memberFor_one: 'Member for {{count}} year',
  memberFor_other: 'Member for {{count}} years',
  photoOf: 'Profile photo of {{name}}',
  zoomHint: 'Drag down to zoom in on your profile picture',
  paymentMethods: 'Payment methods',
  regions: 'Countries in Discover',
  accountHint: 'Phone number, help, sign out',
  arriving: 'Your profile will be here in a moment.',
};
