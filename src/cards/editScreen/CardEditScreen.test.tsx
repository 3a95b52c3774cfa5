import { createNavigationContainerRef, NavigationContainer, StackActions } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Keyboard } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import { getText } from '@/core/util/objects';
import { type ScannedCode, setCodeScanner } from '@/forms/codeScanner';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import type { WalletRoutes } from '../list/routes';
import { setCardPictureEditor } from '../pictureEditor';
import type { TestCards } from '../testing/cardServices';
import { startTestParty } from '../testing/party';
import { givenCard, givenMaster } from '../testing/records';
import { CardEditScreen } from './CardEditScreen';

const Stack = createNativeStackNavigator<WalletRoutes>();
const container = createNavigationContainerRef<WalletRoutes>();
const Nothing = () => null;
const route = () => container.getCurrentRoute()?.name;

let app: TestCards;
beforeEach(async () => {
  await globalI18nManager.init();
  app = await startTestParty();
  givenMaster(app.database, { options: { customImage: true }, images: [{ front: 'https://x/0' }] });
  givenCard(app.database, { id: 'c1', number: '12', displayName: 'Mia' });
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator>
        <Stack.Screen name="CardsList" component={Nothing} />
        <Stack.Screen name="CardDetail" component={Nothing} />
        <Stack.Screen name="CardEdit" component={CardEditScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
    { database: app.database },
  );
  act(() => container.navigate('CardDetail', { cardId: 'c1' }));
  act(() => container.navigate('CardEdit', { cardId: 'c1' }));
});
afterEach(() => {
  standIns.reset();
  resetGlobalThrottle();
});

const type = (label: string, text: string) =>
  act(async () => void fireEvent.changeText(screen.getByLabelText(label), text));

it('saves once and closes once, however often it is pressed', async () => {
  const update = jest.spyOn(app.cards, 'updateCard');
  await type('Name', 'Mia Lang');
  const save = screen.getByTestId('card-edit-primary');
  await act(async () => {
    fireEvent.press(save);
    fireEvent.press(save);
    await until(() => route() !== 'CardEdit');
  });
  expect(update).toHaveBeenCalledTimes(1);
  expect(route()).toBe('CardDetail');
});

/** Presses "Save"; the card is stored when the answer is called. */
async function beginSave(): Promise<() => void> {
  const store = app.cards.updateCard.bind(app.cards);
  let finish = () => {};
  const held = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const update = jest.spyOn(app.cards, 'updateCard').mockImplementation(async (...change) => {
    await held;
    return store(...change);
  });
  await type('Name', 'Mia Lang');
  await act(async () => {
    fireEvent.press(screen.getByTestId('card-edit-primary'));
    await until(() => update.mock.calls.length > 0);
  });
  return finish;
}

it('closes only itself when a link has opened another card during a save', async () => {
  const finish = await beginSave();
  act(() => container.dispatch(StackActions.push('CardDetail', { cardId: 'c2' })));
  const screens = () => container.getRootState()?.routes.map(({ name, params }) => [name, getText(params, 'cardId')]);
  await act(async () => {
    finish();
    await until(() => screens()?.length === 3);
  });
  expect(screens()).toEqual([['CardsList'], ['CardDetail', 'c1'], ['CardDetail', 'c2']]);
});

it('stays for a save that is under way, and then closes only itself', async () => {
  const finish = await beginSave();
  act(() => void standIns.pressBack());
  expect([standIns.shownAlerts.length, route()]).toEqual([0, 'CardEdit']);
  await act(async () => {
    finish();
    await until(() => route() !== 'CardEdit');
  });
  expect(route()).toBe('CardDetail');
});

it('lets the person save once more when the form could not be checked', async () => {
  const save = () =>
    act(async () => {
      resetGlobalThrottle();
      fireEvent.press(screen.getByTestId('card-edit-primary'));
    });
  await type('Name', 'Mia Lang');
  jest.spyOn(Keyboard, 'dismiss').mockImplementationOnce(() => {
    throw new Error('Broken');
  });
  await save();
  await act(async () => standIns.pressAlertButton('OK'));
  await save();
  await act(() => until(() => route() !== 'CardEdit'));
  expect((await app.cardRepository.findById('c1'))?.displayName).toBe('Mia Lang');
});

it.each([
  { whom: 'the person', isSignedOut: false, alerts: 1 },
  { whom: 'nobody after a sign-out', isSignedOut: true, alerts: 0 },
])('tells $whom that a card was not saved', async ({ isSignedOut, alerts }) => {
  let fail = (_cause: Error) => {};
  const update = jest.spyOn(app.cards, 'updateCard').mockImplementation(
    () =>
      new Promise((_resolve, reject) => {
        fail = reject;
      }),
  );
  await type('Name', 'Mia Lang');
  await act(async () => {
    fireEvent.press(screen.getByTestId('card-edit-primary'));
    await until(() => update.mock.calls.length > 0);
  });
  if (isSignedOut) screen.unmount();
  await act(async () => fail(new Error('Broken off')));
  expect(standIns.shownAlerts).toHaveLength(alerts);
});

it('asks before the way back loses something, and only then', async () => {
  await type('Name', 'Mia Lang');
  act(() => void standIns.pressBack());
  await act(async () => standIns.pressAlertButton('Keep editing'));
  expect(route()).toBe('CardEdit');
  await type('Name', 'Mia');
  act(() => void standIns.pressBack());
  expect(route()).toBe('CardDetail');
});

it('offers no save of a card that another phone has deleted', async () => {
  await type('Name', 'Mia Lang');
  await act(() => app.cardRepository.delete('c1'));
  expect(screen.getByText("This card isn't in your wallet any more.")).toBeTruthy();
  expect(screen.queryByTestId('card-edit-primary')).toBeNull();
  act(() => void standIns.pressBack());
  expect(route()).toBe('CardDetail');
});

describe('a photo of the card', () => {
  let answers: Array<() => void>;
  beforeEach(() => {
    answers = [];
    const size = { width: 8, height: 5 };
    const photos = ['1', '2'];
    setCardPictureEditor(async () => {
      const id = photos.shift() ?? '';
      return { id, uri: id, originalUri: id, cropData: { size } };
    });
    const readPicture = (value: string) =>
      new Promise<ScannedCode>((resolve) => answers.push(() => resolve({ type: 'CODE128', value })));
    setCodeScanner({ mayOpen: async () => true, scan: async () => null, readPicture });
  });
  const takePhoto = async () => {
    const before = answers.length;
    resetGlobalThrottle();
    await act(async () => {
      fireEvent.press(screen.getByTestId('card-photo'));
      await until(() => answers.length > before);
    });
  };
  const answerAll = () =>
    act(async () => {
      for (const answer of answers.reverse()) answer();
    });
  const number = () => screen.getByLabelText('Card number').props.value;

  it('fills in the number of the last one only', async () => {
    await takePhoto();
    await takePhoto();
    await answerAll();
    expect(number()).toBe('2');
  });

  it('fills in nothing over a number that was typed while it was read', async () => {
    await takePhoto();
    await type('Card number', '34');
    await answerAll();
    expect(number()).toBe('34');
  });
});

it('keeps a new photo when an older one comes back from its upload', async () => {
  const cropData = { size: { width: 8, height: 5 } };
  setCardPictureEditor(async () => ({ id: 'n', uri: 'new', originalUri: 'new', cropData }));
  await act(async () => void fireEvent.press(screen.getByTestId('card-photo')));
  const uploaded = { useCustomImage: true, image: { id: 'o', front: 'https://x/old', raw: 'https://x/old' } };
  await act(async () => void (await app.cardRepository.update('c1', uploaded)));
  resetGlobalThrottle();
  await act(async () => {
    fireEvent.press(screen.getByTestId('card-edit-primary'));
    await until(() => route() !== 'CardEdit');
  });
  expect((await app.cardRepository.findById('c1'))?.image?.front).toBe('new');
});
