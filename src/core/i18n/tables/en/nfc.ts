export const nfc = {};
