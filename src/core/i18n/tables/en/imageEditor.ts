export const imageEditor = {};
