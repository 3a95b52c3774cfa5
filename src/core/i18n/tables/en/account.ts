export const account = {
  title: 'Account',
  delete: 'Delete account',
  logout: 'Sign out',
  support: 'Support',
  deleteRequestBody:
    'Hello,\n\nPlease delete my account. I still have these memberships:\n\n{{memberships}}\n\nThank you.',
};
