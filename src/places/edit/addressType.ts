/** What a name for an address says about it, in the languages of the app. */
const HOME = {
  parts: ['home', 'house', '住家', '住宅', 'rumah'],
  words: ['自宅', '집', '자택'],
  ends: ['家', '집'],
};
const WORK = {
  parts: ['work', 'office', '辦公室', '办公室', '工作', '公司', '仕事', 'オフィス', 'pejabat', 'kerja', 'kantor'],
  words: ['会社', '職場', '직장', '회사', '사무실'],
  ends: [],
};

export function guessAddressType(label: string): 'home' | 'work' | undefined {
  const text = label.trim().toLowerCase();
  const words = text.split(/\s+/);
  const means = ({ parts, words: whole, ends }: typeof HOME): boolean =>
    parts.some((part) => text.includes(part)) ||
    whole.some((word) => words.includes(word)) ||
    ends.some((end) => text.endsWith(end));
  if (means(HOME)) return 'home';
  return means(WORK) ? 'work' : undefined;
}
