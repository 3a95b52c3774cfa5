export const reception = {
  phoneVerification: {
    supportTopic: 'No verification code',
    supportEmailBody: "Hello,\n\nI'm trying to sign in, but the verification code doesn't arrive. Please help me.",
  },
};
