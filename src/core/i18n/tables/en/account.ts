export const account = {
  title: 'Account',
  delete: 'Delete account',
  logout: 'Sign out',
};
