import { act, fireEvent, screen } from '@testing-library/react-native';
import { type ReactElement, useState } from 'react';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { StoreSelectorModal } from './storeSelector';

const METRES_PER_DEGREE = 111_195;
const storeAt = (name: string, metres: number) =>
  ({ id: name, name, lat: 1.3 + metres / METRES_PER_DEGREE, lng: 103.8, addressList: [{ country: 'SG' }] }) as Place;

let show: (step: ReactElement) => void;
function Sheet() {
  const [step, setStep] = useState<ReactElement | null>(null);
  show = setStep;
  return step;
}

function choose(stores: readonly Place[], position: object | null = { lat: 1.3, lng: 103.8 }): Promise<Place | null> {
  setPartyServices({
    placeListService: { getPlacesForCard: async () => stores },
    cardRepository: { findById: async () => null },
    locationService: { getLocationContext: () => ({ position, country: 'SG' }) },
  } as unknown as PartyServices);
  return StoreSelectorModal.show({ cardId: 'card' });
}
const press = (name: string) =>
  act(async () => {
    resetGlobalThrottle();
    fireEvent.press(screen.getByRole('button', { name }));
  });

beforeEach(async () => {
  await globalI18nManager.init();
  jest.spyOn(ModalManager, 'showBottomSheet').mockImplementation(async ({ component: Step, props, onClose }) => {
    if (!Step) throw new Error('No content');
    const given = { ...props, safeAreaBottomInset: 0, onClose };
    act(() => show(<Step {...given} />));
    return 'sheet';
  });
  draw(<Sheet />);
});
afterEach(clearPartyServices);

it('takes whoever is nearer than 400 m for being there', async () => {
  const chosen = choose([storeAt('Further', 900), storeAt('Near', 399)]);
  await screen.findByText("You're at Near?");
  await press('Yes');
  expect(await chosen).toMatchObject({ id: 'Near' });
});

it('offers the nearest from 400 m on, and then all, the nearest first', async () => {
  const chosen = choose([storeAt('Further', 900), storeAt('Near', 401)]);
  await screen.findByText('Nearest store');
  await press('See all stores');
  await screen.findByText('Further');
  const names = screen.getAllByText(/^(Near|Further)$/).map(({ props }) => props.children[0]);
  expect(names).toEqual(['Near', 'Further']);
  await press('Further');
  expect(await chosen).toMatchObject({ id: 'Further' });
});

it('lists all where nobody knows the position, and chooses none when it is closed', async () => {
  const chosen = choose([storeAt('Near', 100)], null);
  await screen.findByText('Choose from stores');
  await press('Close');
  expect(await chosen).toBeNull();
});
