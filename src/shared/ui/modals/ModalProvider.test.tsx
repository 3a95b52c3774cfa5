import { act, fireEvent, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { standIns } from '@/platform/standIns';
import { Header } from '@/shared/ui/headers/Header';
import { draw } from '@/shared/ui/testing/draw';
import { ModalManager } from './ModalManager';
import { ModalProvider } from './ModalProvider';
import type { ModalOptions } from './types';
import { useIsCovered } from './useModal';

const SLIDING = { position: 'bottom', animationType: 'slide' } as const;

const Named = ({ name }: { readonly name: string }) => <Text>{name}</Text>;

/** Draws its own surface. */
const Own = ({ visible, onClose }: { readonly visible?: boolean; readonly onClose?: () => void }) => (
  <Text onPress={onClose}>{visible ? 'here' : 'leaving'}</Text>
);

const Covered = () => <Text>{useIsCovered() ? 'covered' : 'free'}</Text>;

const open = (name: string, options: ModalOptions = {}) =>
  act(() => ModalManager.showModal({ component: Named, props: { name }, ...options }));
const openSheet = (
  name: string,
  options: { disableBack?: () => boolean; dedupeKey?: string; onClose?: () => void } = {},
) => act(() => ModalManager.showBottomSheet({ component: Named, props: { name }, ...options }));
const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));
const names = () => screen.queryAllByText(/./, { includeHiddenElements: true }).map(({ props }) => props.children);

beforeEach(() => jest.useFakeTimers({ doNotFake: ['queueMicrotask'] }));
afterEach(() => jest.useRealTimers());

it.each([
  { way: 'hidden', leave: (id: string) => ModalManager.hideModal(id) },
  { way: 'hidden with all others', leave: () => ModalManager.hideAllModals() },
  {
    way: 'pushed out by newer ones',
    leave: () => ['2', '3', '4'].map((name) => ModalManager.showModal({ component: Named, props: { name } })),
  },
  { way: 'gone with its provider', leave: () => screen.unmount() },
])('tells whoever waits for a modal once when it is $way', async ({ leave }) => {
  const told: string[] = [];
  draw(<Text>screen</Text>);
  const id = await open('1', { onClose: () => told.push('close'), onAfterClose: () => told.push('gone') });
  await act(async () => void leave(id));
  expect(told).toEqual(['close', 'gone']);
});

it.each([
  { kind: 'modal', show: (onClose: () => void) => open('1', { ...SLIDING, onClose }) },
  { kind: 'sheet', show: (onClose: () => void) => openSheet('1', { onClose }) },
  {
    kind: 'sheet that was asked for twice',
    async show(onClose: () => void) {
      const id = await openSheet('1', { dedupeKey: 'widget' });
      await openSheet('1', { dedupeKey: 'widget', onClose });
      return id;
    },
  },
])('tells once of the end of a $kind, also when that leaves the screen that shows it', async ({ show }) => {
  const leave = jest.fn(() => screen.unmount());
  draw(<Text>screen</Text>);
  const id = await show(leave);
  await wait(1000);
  await act(async () => (id.startsWith('modal') ? ModalManager.hideModal(id) : ModalManager.hideBottomSheet(id)));
  // In steps shorter than a frame, in which the provider goes before the sheet is removed.
  for (let waited = 0; waited < 1000; waited += 10) await wait(10);
  expect(leave).toHaveBeenCalledTimes(1);
});

it('answers at once, while others still hide and show modals in the same piece of work', async () => {
  const onClose = jest.fn();
  draw(<Text>screen</Text>);
  await act(async () => {
    const first = ModalManager.contextRef?.showModal({
      component: Named,
      props: { name: 'first' },
      ...SLIDING,
      onClose,
    });
    ModalManager.hideModal(first ?? '');
    ModalManager.contextRef?.showModal({ component: Named, props: { name: 'second' } });
    expect(onClose).not.toHaveBeenCalled();
  });
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(names()).toEqual(['screen', 'second']);
});

it('keeps a sliding modal until its exit has been seen', async () => {
  const onAfterClose = jest.fn();
  const then = jest.fn();
  draw(<Text>screen</Text>);
  const id = await open('sliding', { ...SLIDING, onAfterClose });
  await wait(1000);
  act(() => ModalManager.hideModalAndThen(id, then));
  await wait(200);
  expect(names()).toContain('sliding');
  expect(onAfterClose).not.toHaveBeenCalled();
  await wait(200);
  expect(names()).not.toContain('sliding');
  expect(onAfterClose).toHaveBeenCalledTimes(1);
  expect(then).toHaveBeenCalledTimes(1);
});

it('shows what was asked for before anything could show it: modals first, then sheets', async () => {
  const sheet = ModalManager.showBottomSheet({ component: Named, props: { name: 'sheet' } });
  const waiting = ['1', '2', '3', '4'].map((name) => ModalManager.showModal({ component: Named, props: { name } }));
  expect(await Promise.all(waiting)).toEqual(Array(4).fill('fallback_modal'));
  draw(<Text>screen</Text>);
  expect(await act(() => sheet)).toMatch(/^bottomsheet_/);
  expect(names()).toEqual(['screen', '2', '3', '4', 'sheet']);
});

it('shows nobody else what waited for a person who has left', async () => {
  const onClose = jest.fn();
  await ModalManager.showModal({ component: Named, props: { name: 'modal' }, onClose });
  void ModalManager.showBottomSheet({ component: Named, props: { name: 'sheet' }, onClose });
  ModalManager.dropWaiting();
  expect(onClose).toHaveBeenCalledTimes(2);
  draw(<Text>screen</Text>);
  expect(names()).toEqual(['screen']);
});

it('lets others heap up no more than some sheets, however slowly', async () => {
  const onClose = jest.fn();
  draw(<Text>screen</Text>);
  for (let name = 1; name <= 11; name += 1) {
    await act(() =>
      ModalManager.showBottomSheet({ component: Named, props: { name: `${name}` }, speaker: 'Café', onClose }),
    );
    await wait(5000);
  }
  expect(names()).not.toContain('11');
  expect(onClose).toHaveBeenCalledTimes(1);
});

it('refuses a modal without content also while nothing could show it', async () => {
  const nothing = { component: undefined as unknown as typeof Named };
  await expect(ModalManager.showModal(nothing)).rejects.toThrow('Modal must have a component specified');
  draw(<Text>screen</Text>);
  expect(names()).toEqual(['screen']);
});

it('gives the way back to whatever lies on top', async () => {
  const onClose = jest.fn();
  let isHeld = true;
  draw(<Text>screen</Text>);
  expect(standIns.pressBack()).toBe(false);
  await open('modal');
  await openSheet('sheet', { onClose, disableBack: () => isHeld });
  await open('locked', { disableBack: true });
  const back = () => act(async () => expect(standIns.pressBack()).toBe(true));

  await back();
  expect(names()).toContain('locked');
  await act(async () => ModalManager.hideModal(ModalManager.contextRef?.modals.at(-1)?.id ?? ''));
  await back();
  await wait(500);
  expect(onClose).not.toHaveBeenCalled();
  isHeld = false;
  await back();
  await wait(500);
  expect(onClose).toHaveBeenCalledTimes(1);
  expect(names()).toEqual(['screen', 'modal']);
  await back();
  expect(names()).toEqual(['screen']);
  expect(standIns.pressBack()).toBe(false);
});

it('leaves the way back to a content that has ways of its own', async () => {
  const onBack = jest.fn();
  draw(<Text>screen</Text>);
  await open('pages', { onBack });
  await act(async () => expect(standIns.pressBack()).toBe(true));
  expect(onBack).toHaveBeenCalledTimes(1);
  expect(names()).toContain('pages');
});

it('hides from screen readers what lies under the top', async () => {
  draw(<Text>screen</Text>);
  await open('lower');
  await open('upper');
  expect(screen.queryByText('screen')).toBeNull();
  expect(screen.queryByText('lower')).toBeNull();
  expect(screen.getByText('upper')).toBeTruthy();
});

it.each([
  { kind: 'sheet', show: () => ModalManager.showBottomSheet({ component: Own }) },
  { kind: 'dialog', show: () => ModalManager.showModal({ component: Own, ...SLIDING }) },
])('lets what fills the screen know that a $kind lies over it, until that begins to leave', async ({ show }) => {
  draw(null);
  await act(() => ModalManager.showModal({ component: Covered, position: 'full' }));
  expect(names()).toEqual(['free']);
  await act(show);
  await wait(1000);
  expect(names()).toEqual(['covered', 'leaving']);
  fireEvent.press(screen.getByText('leaving'));
  expect(names()).toEqual(['free', 'leaving']);
});

it('lets a content draw its own surface, and tells it when to leave', async () => {
  draw(<Text>screen</Text>);
  await act(() => ModalManager.showModal({ component: Own, renderModal: true, animationOutDuration: 200 }));
  expect(screen.queryByTestId('modal-content-container')).toBeNull();
  await act(async () => void fireEvent.press(screen.getByText('here')));
  expect(names()).toEqual(['screen', 'leaving']);
});

it('opens one sheet for a key, and tells everybody who asked for it when it closes', async () => {
  const told: string[] = [];
  draw(<Text>screen</Text>);
  const id = await openSheet('first', { dedupeKey: 'widget', onClose: () => told.push('first') });
  await openSheet('again', { dedupeKey: 'widget', onClose: () => told.push('again') });
  await wait(1000);
  expect([names(), told]).toEqual([['screen', 'first'], []]);
  await act(async () => ModalManager.hideBottomSheet(id));
  await wait(1000);
  expect([names(), told]).toEqual([['screen'], ['first', 'again']]);
});

it('shows in the innermost provider, and in the outer one again afterwards', async () => {
  const { rerender } = draw(<Text>screen</Text>);
  const inner = <ModalProvider maxModals={1}>{null}</ModalProvider>;
  rerender(inner);
  await open('1');
  await open('2');
  expect(names()).toEqual(['2']);
  rerender(<Text>screen</Text>);
  await open('3');
  expect(names()).toEqual(['screen', '3']);
});

it.each([
  { place: 'in its title', content: () => <Header kind="sheet" title="Stores" onLeave={() => undefined} /> },
  { place: 'behind a content that has none', content: () => <Header kind="sheet" title="Stores" onLeave={null} /> },
])('offers one button to close it: $place', async ({ content }) => {
  await globalI18nManager.init();
  draw(<Text>screen</Text>);
  await act(() => ModalManager.showModal({ component: content, props: {} }));
  expect(screen.getAllByRole('button', { name: 'Close' })).toHaveLength(1);
});
