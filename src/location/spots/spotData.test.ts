import { SpotDataParser } from './spotData';

const parse = (input: unknown) => SpotDataParser.parseSpotData(input);

it.each([
  { input: 'spot 12', codes: ['INVALID_JSON'], why: 'no JSON' },
  { input: 'null', codes: ['MISSING_REQUIRED_FIELD'], why: 'JSON without fields' },
  { input: {}, codes: ['MISSING_REQUIRED_FIELD'], why: 'nothing known' },
  { input: { placeId: null, ttl: 0 }, codes: ['MISSING_REQUIRED_FIELD'], why: 'the place comes before the rest' },
  { input: { placeId: ' ' }, codes: ['INVALID_PLACE_ID'], why: 'a blank place' },
  { input: { placeId: 'p', type: null }, codes: ['INVALID_SPOT_TYPE'], why: 'null is a value like others' },
  { input: { placeId: 'p', resourceId: '' }, codes: ['INVALID_SPOT_ID'], why: 'an empty spot id' },
  { input: { placeId: 'p', position: [{ key: 'row' }] }, codes: ['INVALID_FIELD_VALUE'], why: 'a label without value' },
])('refuses $input: $why', ({ input, codes }) => {
  const { valid, errors, spotData } = parse(input);
  expect({ valid, spotData, codes: errors.map(({ code }) => code) }).toEqual({ valid: false, codes });
});

it('names every unsound field', () => {
  const { errors } = parse({ placeId: 'p', radius: -1, ttl: 0, name: '' });
  expect(errors.map(({ field, message }) => [field, message])).toEqual([
    ['name', 'name must be a non-empty string'],
    ['ttl', 'ttl must be a positive number'],
    ['radius', 'radius must be a positive number'],
  ]);
});

it('takes over known fields only, and warns of odd ones', () => {
  const known = { placeId: 'p', ttl: 3, radius: 1500, position: [], coordinates: { lat: 1, lng: 2 } };
  const { valid, spotData, warnings } = parse(JSON.stringify({ ...known, admin: true }));
  expect({ valid, spotData }).toEqual({ valid: true, spotData: known });
  expect(warnings.map(({ code }) => code)).toEqual(['SPOT_EXPIRES_SOON', 'UNKNOWN_SPOT_TYPE', 'DEPRECATED_VERSION']);
});

describe('somebody near a spot', () => {
  const spot = { coordinates: { lat: 1.29, lng: 103.85 }, radius: 5 };

  it.each([
    { why: 'within 100 m', lat: 1.29072, accuracy: 10, answer: { valid: true, accuracy: 10 } },
    {
      why: 'too far',
      lat: 1.3,
      answer: { valid: false, accuracy: 0, error: 'User too far from spot: 1111.9m (max: 100m)' },
    },
    {
      why: 'somewhere around',
      lat: 1.29,
      accuracy: 66,
      answer: { valid: false, distance: -1, error: 'GPS accuracy too low: 66m (required: 65m)' },
    },
  ])('is $why', async ({ lat, accuracy, answer }) => {
    const proximity = await SpotDataParser.validateGPSProximity(spot, { lat, lng: 103.85, accuracy });
    expect(proximity).toMatchObject({ ...answer, spotPosition: { lat: 1.29, lng: 103.85, accuracy: 5 } });
  });

  it('is nowhere near one without a position', async () => {
    const proximity = await SpotDataParser.validateGPSProximity({}, { lat: 0, lng: 0 });
    expect(proximity).toMatchObject({ valid: false, distance: -1, spotPosition: null });
  });
});
