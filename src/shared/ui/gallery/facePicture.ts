/** Brands' pictures come over the network; these come from here. */
export const facePicture = (from: string, to: string, width = 640, height = 400) => {
  const stops = `<stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><linearGradient id="g" x2="1" y2="1">${stops}</linearGradient><rect width="100%" height="100%" fill="url(#g)"/></svg>`;
  return { source: { uri: `data:image/svg+xml,${encodeURIComponent(svg)}` }, width, height };
};
