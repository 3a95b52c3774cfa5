export const reception = {
  phoneVerification: {
    supportTopic: 'No verification code',
    supportEmailBody: "Hello,\n\nI'm trying to sign in, but the verification code doesn't arrive. Please help me.",
    title: 'We sent a code by {{channel}}',
    code: 'Verification code',
    codeHint: 'Enter the {{length}}-digit verification code',
    verify: 'Verify',
    resendCountdown: 'New code in {{time}}',
    resendCode: "Didn't get a code?",
    resendVia: 'Send a new code by',
    smsChannel: 'SMS',
    whatsappChannel: 'WhatsApp',
    voiceChannel: 'phone call',
    contactSupport: 'Contact support',
    termsAgreement: 'By continuing you agree to our',
    and: 'and',
    errors: {
      invalidCodeFormat: 'Enter all five digits of the code.',
    },
  },
  start: {
    mobile: 'Mobile number',
    unsure: 'This number looks unusual. Check it, or continue anyway.',
    passkey: 'Sign in with a passkey',
  },
  valueProp: {
    headline: 'One wallet for every card',
    subheadline: 'Collect, discover and shop with the brands you love',
    cta: 'Set up my wallet',
    ctaHint: 'Continues with your profile',
  },
  values: {
    card: 'Cards',
    discover: 'Discover',
    shopping: 'Shop',
  },
  profile: {
    privacy: 'Only brands whose cards you register get to see this.',
    submit: 'Open my wallet',
    title: 'Nice to meet you',
    description: 'Tell us who you are. Brands greet you by name, and their forms fill themselves in.',
  },
};
