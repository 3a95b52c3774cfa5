import type { Fonts } from './types';

/** The build puts the fonts into the app (see the font plugin in app.json), and the system falls back by itself. */
export const fonts: Fonts = {
  load: async () => undefined,
  pagePath: 'file:///android_asset/fonts/',
  styleName: (family) => family,
};
