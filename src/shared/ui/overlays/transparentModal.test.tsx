import { createNavigationContainerRef, NavigationContainer, type ParamListBase } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { standIns } from '@/platform/standIns';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { showActionSheet } from './ActionSheet';
import { TransparentModalScreen } from './TransparentModalScreen';
import { hideTransparentModal, requestIdOf, showTransparentModal, TRANSPARENT_MODAL_ROUTE } from './transparentModal';

const Stack = createNativeStackNavigator();
const container = createNavigationContainerRef<ParamListBase>();
const Below = () => <Text>below</Text>;
const Question = ({ onClose }: { readonly onClose: () => void }) => <Text onPress={onClose}>Stay signed in?</Text>;

const Doubt = () => <Text>Sure?</Text>;

const wait = () => act(async () => void jest.advanceTimersByTime(1000));
const routes = () => container.getRootState()?.routes.map(({ name }) => name);

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  resetGlobalThrottle();
  draw(
    <NavigationContainer ref={container}>
      <Stack.Navigator initialRouteName="First">
        <Stack.Screen name="First" component={Below} />
        <Stack.Screen name="Second" component={Below} />
        <Stack.Screen
          name={TRANSPARENT_MODAL_ROUTE}
          component={TransparentModalScreen}
          getId={({ params }) => requestIdOf(params)}
        />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  act(() => container.navigate('Second'));
});
afterEach(() => {
  standIns.reset();
  jest.useRealTimers();
});

/** Shows the question and waits until it rests on the screen. */
async function ask() {
  const onClose = jest.fn();
  const sheet = await act(async () => showTransparentModal(container, { component: Question, onClose }));
  await wait();
  expect(screen.getByText('Stay signed in?')).toBeTruthy();
  return { ...sheet, onClose };
}

it.each<{ way: string; leave: (sheet: { requestId: string; close: () => void }) => unknown; left?: string[] }>([
  { way: 'its content', leave: () => fireEvent.press(screen.getByText('Stay signed in?')) },
  { way: 'whoever asked for it', leave: ({ close }) => close() },
  {
    way: 'whoever asked for it and has withdrawn the request',
    leave({ requestId, close }) {
      hideTransparentModal(requestId);
      close();
    },
  },
  { way: 'the way back', leave: () => standIns.pressBack() },
  { way: 'the system', leave: () => container.goBack() },
  { way: 'a new start', leave: () => container.reset({ routes: [{ name: 'First' }] }), left: ['First'] },
])('tells once that $way closed the sheet, and leaves only its own route', async ({ leave, left }) => {
  const sheet = await ask();
  await act(async () => void leave(sheet));
  await wait();
  expect(sheet.onClose).toHaveBeenCalledTimes(1);
  expect(routes()).toEqual(left ?? ['First', 'Second']);

  await act(async () => sheet.close());
  await wait();
  expect(sheet.onClose).toHaveBeenCalledTimes(1);
  expect(routes()).toEqual(left ?? ['First', 'Second']);
});

it('leaves screens alone that came up over a sheet while it closed', async () => {
  const { close } = await ask();
  await act(async () => {
    close();
    container.navigate('First');
  });
  await wait();
  expect(routes()).toEqual(['First', 'Second', 'First']);
});

it('lays one sheet over another, and closes the upper one first', async () => {
  const lower = await ask();
  const onClose = jest.fn();
  await act(async () => showTransparentModal(container, { component: Doubt, onClose }));
  await wait();
  expect(screen.getByText('Sure?')).toBeTruthy();
  await act(async () => void standIns.pressBack());
  await wait();
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(lower.onClose).not.toHaveBeenCalled();
  expect(routes()).toEqual(['First', 'Second', TRANSPARENT_MODAL_ROUTE]);
});

it('leaves a route that has no sheet, as after a restart', async () => {
  await act(async () => container.navigate(TRANSPARENT_MODAL_ROUTE, { requestId: 'gone' }));
  await wait();
  expect(routes()).toEqual(['First', 'Second']);
});

it('keeps nothing of a sheet that could not be navigated to', () => {
  let requestId = '';
  const navigate = (_: string, params: { readonly requestId: string }) => {
    requestId = params.requestId;
    throw new Error('no navigator');
  };
  const onClose = jest.fn();
  expect(() => showTransparentModal({ navigate }, { component: Question, onClose })).toThrow('no navigator');
  hideTransparentModal(requestId);
  expect(onClose).not.toHaveBeenCalled();
});

it.each([
  { way: 'an option', leave: () => fireEvent.press(screen.getByRole('button', { name: 'By mail' })), answer: 1 },
  { way: 'the way back', leave: () => standIns.pressBack(), answer: -1 },
])('answers an action sheet on a route after $way with $answer', async ({ leave, answer }) => {
  const options = [{ label: 'By text' }, { label: 'By mail' }];
  let chosen: number | undefined;
  await act(async () => {
    void showActionSheet({ options, navigation: container }).then((index) => {
      chosen = index;
    });
  });
  await wait();
  await act(async () => void leave());
  await wait();
  expect(chosen).toBe(answer);
  expect(routes()).toEqual(['First', 'Second']);
});
