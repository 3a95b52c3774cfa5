/** How texts are compared and shortened for the phone's search. */

/** Without blanks and punctuation. Signs such as "$" or "+" belong to names. */
export const toCompactToken = (text: string): string => text.trim().replace(/[\s\p{P}]+/gu, '');

/** The compact form where it differs, else nothing. */
function toSlug(text: string): string {
  const token = toCompactToken(text);
  return token === text.trim() ? '' : token;
}

/** Shorter ones, such as "ltd", stand in many names. */
const TELLING_LENGTH = 4;

/** Whether a name says already whose it is, if need be by one telling word of the brand's name. */
export function includesSearchToken(text: string, token: string): boolean {
  const [whole, part] = [text, token].map((one) => one.trim().toLowerCase());
  if (!whole || !part) return false;
  if (whole.includes(part)) return true;
  const [slug, partSlug] = [toSlug(whole), toSlug(part)];
  if (slug && partSlug && slug.includes(partSlug)) return true;
  return part
    .split(/[^a-z\d]+/)
    .some((word) => word.length >= TELLING_LENGTH && (whole.includes(word) || slug.includes(word)));
}

export function composeTitle(brand: string, name: string, rawBrand = ''): string {
  const [brandTitle, itemName] = [brand.trim(), name.trim()];
  const isNamed = includesSearchToken(itemName, brandTitle) || includesSearchToken(itemName, rawBrand);
  return !brandTitle || isNamed ? itemName : `${brandTitle} ${itemName}`.trim();
}

const anyOf = (words: string): string => words.split(' ').join('|');
const wholeWord = (words: string): RegExp => new RegExp(`\\b(?:${anyOf(words)})\\b`, 'i');
const anywhere = (words: string): RegExp => new RegExp(anyOf(words));
const holds = (text: string, patterns: readonly RegExp[]): boolean => patterns.some((pattern) => pattern.test(text));

const NO_CARDS = [
  wholeWord('passport pass ticket badge id qr barcode bar\\scode paspor pasport tiket lencana'),
  anywhere('護照 护照 通行證 通行证 票券 門票 门票 徽章 身份證 身份证 身分證 身分証 條碼 条码 二維碼 二维码'),
  anywhere('パスポート パス チケット バッジ バーコード QRコード 여권 패스 티켓 배지 신분증 바코드 QR코드'),
];
/** "Library pass": not to be called a card. */
export const isNoCard = (name: string): boolean => holds(name, NO_CARDS);

const OFFERS = [
  wholeWord('offer voucher coupon deal promotion promo ticket pass reward penawaran kupon tiket pas promosi ganjaran'),
  anywhere('優惠 优惠 禮券 礼券 券 折扣 促銷 促销 票券 門票 门票 通行證 通行证'),
  anywhere('オファー クーポン バウチャー チケット パス 特典 오퍼 쿠폰 바우처 티켓 패스 혜택'),
];
export const saysOffer = (name: string): boolean => holds(name, OFFERS);

/** Texts say "card" themselves; of a name that is nothing else it stays. */
export function withoutCardWord(name: string): string {
  const remove = (text: string, pattern: RegExp): string => text.replace(pattern, '').trim() || text;
  const trimmed = remove(name.trim(), /^(?:card|kartu|kad)\s+/i);
  return remove(trimmed, /(?:card|kartu|kad|卡|證|证|カード|카드)\s*$/i);
}
