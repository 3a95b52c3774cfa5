export const legal = {
  terms: 'Terms and Conditions',
  termsOfService: 'Terms of Service',
  privacyPolicy: 'Privacy Policy',
};
