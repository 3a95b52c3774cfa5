import { detectAddressScript, formatUnitLevel, getPreferredAddressLanguage, resolveAddress } from './addresses';

const MAIN_STREET = {
  house: '1',
  street: 'Main St',
  city: 'Springfield',
  state: 'IL',
  postCode: '62701',
  country: 'US',
};

describe('the lines of an address', () => {
  it('follow the country', () => {
    expect(resolveAddress(MAIN_STREET)).toMatchObject({
      local: '1 Main St, Springfield, IL 62701',
      short: '1 Main St, Springfield, IL',
      international: '1 Main St, Springfield, IL 62701, United States',
      streetCity: '1 Main St, Springfield, IL',
      streetUnit: '1 Main St',
    });
    expect(resolveAddress(null)).toEqual({ components: {} });
  });

  it.each([
    {
      why: 'missing parts leave no commas',
      address: { ...MAIN_STREET, city: '', state: null, postCode: undefined },
      line: '1 Main St, United States',
    },
    {
      why: 'a house number in the street is not repeated',
      address: { ...MAIN_STREET, street: '1 Main St' },
      line: '1 Main St, Springfield, IL 62701, United States',
    },
    {
      why: 'a street keeps the name of its city',
      address: { house: '12', street: 'Washington Ave', city: 'Washington', country: 'us' },
      line: '12 Washington Ave, Washington, United States',
    },
    {
      why: 'Singapore names unit and floor, and no city',
      address: { house: '55', street: 'Tiong Bahru Rd', level: '3', unit: '12', city: 'Singapore', country: 'SG' },
      line: '55 Tiong Bahru Rd #3-12, Singapore',
    },
    {
      why: 'a Chinese street that repeats the whole address is cut down to itself',
      address: { country: 'CN', state: '广东省', city: '深圳市', street: '广东省深圳市科技园路1号', house: '1号' },
      line: '中国广东省深圳市科技园路1号',
    },
    {
      why: 'a repeated district goes, the street called after it stays',
      address: { country: 'TW', city: '台北市', district: '中正區', street: '台北市中正區中正路', house: '7' },
      line: '台灣台北市中正區中正路7號',
    },
    {
      why: 'a street called after a side of the city does not keep the city',
      address: { country: 'CN', city: '西安市', street: '西安市东大街', house: '8' },
      line: '中国西安市东大街8号',
    },
    {
      why: 'nor does a road',
      address: { country: 'CN', city: '长春市', street: '长春市西路', house: '8' },
      line: '中国长春市西路8号',
    },
    {
      why: 'a road called after another part of the country keeps its name',
      address: { country: 'TW', city: '台北市', street: '台北市上海東路', house: '7' },
      line: '台灣台北市上海東路7號',
    },
    {
      why: 'the whole official name of Hong Kong goes, not its beginning only',
      address: { country: 'HK', district: '中環', street: '香港特別行政區皇后大道中', house: '9' },
      line: '中環皇后大道中9號, 香港',
    },
    {
      why: 'a street called after the country keeps its name',
      address: { country: 'HK', district: '香港仔', street: '香港仔大道', house: '234' },
      line: '香港仔香港仔大道234號, 香港',
    },
    {
      why: 'a number after another one stays a number of its own',
      address: { country: 'TW', city: '台北市', street: '復興路', house: '12之3', level: '5' },
      line: '台灣台北市復興路12之3 5樓',
    },
    {
      why: 'Korean parts stand apart',
      address: {
        country: 'KR',
        city: '서울특별시',
        district: '강남구',
        street: '서울특별시 강남구 테헤란로',
        house: '152',
        level: '12',
      },
      line: '대한민국 서울특별시 강남구 테헤란로 152 12층',
    },
    {
      why: 'Macao writes like Hong Kong, here in Latin letters',
      address: { country: 'MO', district: 'Taipa', street: 'Rua do Cunha', house: '4' },
      line: '4 Rua do Cunha, Taipa, Macao',
    },
    {
      why: "the person's own label in another script changes nothing",
      address: { country: 'HK', label: '家', district: 'Central', street: "Queen's Road", house: '9' },
      line: "9 Queen's Road, Central, Hong Kong",
    },
    {
      why: 'Latin letters in Japan are kept apart',
      address: { country: 'JP', city: 'Tokyo', district: 'Asakusa', street: 'Kaminari Dori', house: '3' },
      line: 'Japan, Tokyo, Asakusa, Kaminari Dori, 3',
    },
  ])('are right: $why', ({ address, line }) => {
    expect(resolveAddress(address).international).toBe(line);
  });
});

it.each([
  ['3', '', 'US', '3/F'],
  ['', '12', 'US', 'No.12'],
  ['3', '12', 'US', 'No.12, 3/F'],
  ['', 'Unit 12', 'US', 'Unit 12'],
  ['3F', '', 'US', '3F'],
  ['3', '12', 'HK', 'Flat 12, 3/F'],
  ['', '', 'SG', undefined],
])('writes floor "%s" and unit "%s" in %s as %s', (floor, unit, country, text) => {
  expect(formatUnitLevel(floor, unit, country)).toBe(text);
});

it('knows in which languages a country writes its addresses', () => {
  expect(getPreferredAddressLanguage('hk', 'en')).toBe('en');
  expect(getPreferredAddressLanguage('cn', 'en')).toBe('zh-Hans');
  expect(getPreferredAddressLanguage('FR', 'ja')).toBe('en');
  expect(detectAddressScript('科技园路', 'CN')).toBe('zh-Hans');
});
