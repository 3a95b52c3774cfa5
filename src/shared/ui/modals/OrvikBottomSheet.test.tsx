import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { selectIsLocked } from '@/data/store/slices/dnd';
import { store } from '@/data/store/store';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import { ModalManager } from './ModalManager';
import type { GivenToContent } from './types';

const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));
const isHeld = () => selectIsLocked('modal')(store.getState());

function Content({ onClose, setFooter, safeAreaBottomInset }: Omit<GivenToContent, 'visible'>) {
  return (
    <>
      <Text onPress={onClose}>close</Text>
      <Text onPress={() => setFooter(<Text>pinned</Text>)}>pin</Text>
      <Text>{`free below: ${safeAreaBottomInset}`}</Text>
    </>
  );
}

beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  draw();
});
afterEach(() => jest.useRealTimers());

it.each([
  { when: 'before it was laid out', age: 0 },
  { when: 'on its way up', age: 200 },
  { when: 'at rest', age: 1000 },
])('closes $when: tells its content, then its caller, and is gone', async ({ age }) => {
  const told: string[] = [];
  const id = await act(() =>
    ModalManager.showBottomSheet({
      component: Content,
      props: { onClose: () => told.push('content') },
      onClose: () => told.push('caller'),
      dnd: true,
    }),
  );
  await wait(age);
  expect(isHeld()).toBe(true);
  await act(async () => ModalManager.hideBottomSheet(id));
  await act(async () => void standIns.pressBack());
  await wait(1000);
  expect(told).toEqual(['content', 'caller']);
  expect(screen.queryByText('close')).toBeNull();
  expect(isHeld()).toBe(false);
});

it('closes at once while it is hidden, because nothing moves that would tell of it', async () => {
  const onClose = jest.fn();
  const id = await act(() => ModalManager.showBottomSheet({ component: Content, onClose }));
  await wait(1000);
  await act(async () => ModalManager.setBottomSheetHidden(id, true));
  await act(async () => void standIns.pressBack());
  await wait(20);
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(standIns.pressBack()).toBe(false);
});

it.each([{ hideHandle: false }, { hideHandle: true }])('says above its content who speaks: %j', async (options) => {
  await act(() => ModalManager.showBottomSheet({ component: Content, speaker: 'Café', ...options }));
  expect(screen.getAllByText(/^(Café|close)$/)[0]).toHaveTextContent('Café');
});

it('lets its content close it, pin something below, and know the edge of the screen', async () => {
  const onClose = jest.fn();
  await act(() => ModalManager.showBottomSheet({ component: Content, onClose }));
  await wait(1000);
  expect(screen.getByText('free below: 34')).toBeTruthy();
  fireEvent.press(screen.getByText('pin'));
  expect(screen.getByText('pinned')).toBeTruthy();
  fireEvent.press(screen.getByText('close'));
  await wait(1000);
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('close')).toBeNull();
});
