export const passkey = {};
