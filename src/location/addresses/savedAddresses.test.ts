import { addressToPlaceFormData, placeFormDataToAddress } from './savedAddresses';

const MAIN_STREET = {
  house: '1',
  street: 'Main St',
  city: 'Springfield',
  state: 'IL',
  postCode: '62701',
  country: 'US',
};

describe('a saved address', () => {
  const geo = { type: 'Point', coordinates: [103.85, 1.29] };
  const saved = placeFormDataToAddress({
    ...MAIN_STREET,
    street: ' ',
    address: ' 1 Main St ',
    unitNo: '12',
    position: { lat: 1.29, lng: 103.85 },
  });

  it('takes the street from the line that was typed', () => {
    expect(saved).toMatchObject({ type: 'others', street: '1 Main St', unit: '12', geo });
  });

  it('fills the form with what it was made of', () => {
    const form = addressToPlaceFormData({ ...saved, id: 'a1' } as Parameters<typeof addressToPlaceFormData>[0]);
    expect(form).toMatchObject({
      street: 'Main St',
      address: '1 Main St, Springfield, IL',
      unitNo: '12',
      position: { lat: 1.29, lng: 103.85 },
    });
  });
});
