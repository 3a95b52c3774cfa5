/** How addresses are written: the order of their parts by country, and what may stand before a street. */

export interface AddressFormat {
  local: string;
  short: string;
  international: string;
  streetCity: string;
  streetUnit: string;
}

/** From the largest to the smallest, without blanks. */
const EAST_ASIAN: AddressFormat = {
  international: '{country}{state}{city}{district}{street}{house}{unitNo}',
  local: '{state}{city}{district}{street}{house}{unitNo}',
  short: '{state}{city}{district}{street}{house}{unitNo}',
  streetCity: '{state}{city}{district}{street}{house}',
  streetUnit: '{street}{house}{unitNo}',
};

export const ADDRESS_FORMATS = {
  US: {
    international: '{house} {street} {unitNo}, {city}, {state} {postCode}, {country}',
    local: '{house} {street} {unitNo}, {city}, {state} {postCode}',
    short: '{house} {street} {unitNo}, {city}, {state}',
    streetCity: '{house} {street}, {city}, {state}',
    streetUnit: '{house} {street} {unitNo}',
  },
  SG: {
    international: '{house} {street} {unitNo}, {country} {postCode}',
    local: '{house} {street} {unitNo}, {postCode}',
    short: '{house} {street} {unitNo}',
    streetCity: '{house} {street}',
    streetUnit: '{house} {street} {unitNo}',
  },
  CN: EAST_ASIAN,
  JP: EAST_ASIAN,
  TW: EAST_ASIAN,
  HK: {
    international: '{district}{street}{house}{unitNo}, {country}',
    local: '{district}{street}{house}{unitNo}',
    short: '{district}{street}{house}{unitNo}',
    streetCity: '{district}{street}{house}',
    streetUnit: '{street}{house}{unitNo}',
  },
  HK_EN: {
    international: '{house} {street} {unitNo}, {district}, {country}',
    local: '{house} {street} {unitNo}, {district}',
    short: '{house} {street} {unitNo}, {district}',
    streetCity: '{house} {street}, {district}',
    streetUnit: '{house} {street} {unitNo}',
  },
  EU: {
    international: '{house} {street} {unitNo}, {postCode} {city}, {country}',
    local: '{house} {street} {unitNo}, {postCode} {city}',
    short: '{house} {street} {unitNo}, {city}',
    streetCity: '{house} {street}, {city}',
    streetUnit: '{house} {street} {unitNo}',
  },
} as const satisfies Record<string, AddressFormat>;

/** Names of the country itself that a street text may begin with. */
export const COUNTRY_NAME_PREFIXES: Readonly<Partial<Record<string, readonly string[]>>> = {
  CN: ['中华人民共和国', '中華人民共和國', '中国', '中國'],
  TW: ['台湾', '台灣', '中華民國'],
  HK: ['香港', '香港特別行政區'],
  MO: ['澳门', '澳門', '澳門特別行政區'],
};

export const ADMIN_SUFFIXES = {
  province: ['省', '市', '自治区', '特别行政区', '特別行政區'],
  city: ['市', '自治州', '地区', '地區', '盟'],
  district: ['区', '區', '县', '縣', '市', '旗'],
} as const;
