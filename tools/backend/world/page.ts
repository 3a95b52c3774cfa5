/** Pages of text, as brands write them: readable at phone size, in light and dark. */

const STYLE = `body{margin:0;font:17px/1.5 system-ui,sans-serif;color:#1c1c1e;background:#fff}img{width:100%;display:block}
main{padding:24px}h1{font-size:26px;line-height:1.2;margin:0 0 16px}h2{font-size:18px;margin:28px 0 8px}p{margin:0 0 14px}
@media(prefers-color-scheme:dark){body{color:#f2f2f7;background:#1c1c1e}}`;

export const textPage = (title: string, content: string, style = ''): string =>
  `<!doctype html><html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}${style}</style></head><body>${content}</body></html>`;
