import { fireEvent, screen } from '@testing-library/react-native';
import { createRef, type ReactElement } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { PictureEditorContext, type PictureEditorProps } from '@/shared/ui/images/imageEditor';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { getContrastRatio, SIGN_CONTRAST } from '@/shared/ui/theme/colors';
import { Avatar } from './Avatar';
import { ListItem } from './ListItem';
import { OrvikBadge } from './OrvikBadge';
import { OrvikChip } from './OrvikChip';
import { type ChipListHandle, OrvikChipList, type OrvikChipListProps } from './OrvikChipList';
import { OrvikSegmentedControl } from './OrvikSegmentedControl';

const show = (element: ReactElement) => draw(element);

beforeEach(async () => {
  await globalI18nManager.init();
  resetGlobalThrottle();
});

it('tells a badge that counts nothing from one that says nothing', () => {
  show(<OrvikBadge content={0} />);
  expect(screen.getByText('0')).toBeTruthy();
  screen.rerender(<OrvikBadge />);
  expect(screen.queryByText('0')).toBeNull();
});

it.each(['light', 'dark'] as const)('is seen on a picture in its own colour, in %s mode', (mode) => {
  draw(<OrvikBadge testID="badge" isOnPicture content={1} />, { mode });
  const { backgroundColor, outlineColor, outlineWidth } = StyleSheet.flatten(screen.getByTestId('badge').props.style);
  expect(outlineWidth).toBeGreaterThan(0);
  expect(getContrastRatio(outlineColor, backgroundColor)).toBeGreaterThanOrEqual(SIGN_CONTRAST);
});

describe('a row', () => {
  it('hands over its item, and nothing while it is disabled', () => {
    const onPress = jest.fn();
    show(<ListItem title="Visa" item={{ id: 7 }} onPress={onPress} />);
    fireEvent.press(screen.getByRole('button'));
    expect(onPress).toHaveBeenCalledWith({ id: 7 });
    resetGlobalThrottle();
    screen.rerender(<ListItem title="Visa" onPress={onPress} disabled />);
    fireEvent.press(screen.getByRole('button'));
    expect(onPress).toHaveBeenCalledTimes(1);
  });

  it.each([
    { shown: ['👋'], hidden: ['icon-tesvo-card'], props: { emoji: '👋', icon: { name: 'card' } } },
    { shown: [], hidden: ['icon-tesvo-card'], props: { left: null, icon: { name: 'card' } } },
    { shown: ['own'], hidden: ['12'], props: { right: <OrvikText>own</OrvikText>, value: '12' } },
  ])('lets what its caller draws win: $shown before $hidden', ({ shown, hidden, props }) => {
    show(<ListItem title="Row" {...props} />);
    const all = { includeHiddenElements: true };
    for (const text of shown) expect(screen.getByText(text, all)).toBeTruthy();
    for (const name of hidden) expect(screen.queryByTestId(name, all) ?? screen.queryByText(name, all)).toBeNull();
  });
});

it('reports another segment, felt by the finger, and the chosen one not again', () => {
  const [onChange, onHaptic] = [jest.fn(), jest.fn()];
  const stop = globalEventEmitter.on(Events.UI_HAPTIC_FEEDBACK, onHaptic);
  const options = [
    { id: 1, label: 'Open' },
    { id: 2, label: 'Closed' },
  ];
  show(<OrvikSegmentedControl options={options} value={1} onChange={onChange} />);
  expect(screen.getByRole('radio', { name: 'Open', checked: true })).toBeTruthy();
  fireEvent.press(screen.getByRole('radio', { name: 'Open' }));
  expect(onHaptic).not.toHaveBeenCalled();
  fireEvent.press(screen.getByRole('radio', { name: 'Closed' }));
  expect(onChange.mock.calls).toEqual([[2]]);
  expect(onHaptic).toHaveBeenCalledTimes(1);
  stop();
});

describe('a chip', () => {
  it('shows its icon alone until it is chosen', () => {
    const chip = { label: 'Hot', tip: '+0.50', icon: { name: 'hotdrink' }, onPress: jest.fn() };
    show(<OrvikChip {...chip} />);
    expect(screen.queryByText('Hot')).toBeNull();
    expect(screen.getByRole('checkbox', { name: 'Hot +0.50', checked: false })).toBeTruthy();
    screen.rerender(<OrvikChip {...chip} selected selectedStyle={{ fontWeight: 'bold' }} />);
    expect(screen.getByText('Hot')).toHaveStyle({ fontWeight: 'bold' });
  });
});

interface Topic {
  readonly id: string;
}

/** Other objects of the same ids each time, as a live query brings them. */
const topics = (...ids: string[]): Topic[] => ids.map((id) => ({ id }));

describe('a list of chips', () => {
  const showList = (props: Partial<OrvikChipListProps<Topic>>) =>
    show(
      <OrvikChipList
        data={topics('a', 'b', 'c')}
        renderChip={({ id }, selected, onPress) => <OrvikChip label={id} selected={selected} onPress={onPress} />}
        {...props}
      />,
    );

  it.each<{ why: string; props: Partial<OrvikChipListProps<Topic>>; pressed: string; result?: string[] }>([
    { why: 'one at a time', props: { selectedItems: topics('a') }, pressed: 'b', result: ['b'] },
    { why: 'the only one stays', props: { selectedItems: topics('a') }, pressed: 'a' },
    {
      why: 'unless it may go',
      props: { selectedItems: topics('a'), allowDeselect: true },
      pressed: 'a',
      result: [],
    },
    {
      why: 'one more',
      props: { selectedItems: topics('b'), selectionMode: 'multiple' },
      pressed: 'a',
      result: ['b', 'a'],
    },
    {
      why: 'one less',
      props: { selectedItems: topics('b', 'a'), selectionMode: 'multiple' },
      pressed: 'b',
      result: ['a'],
    },
  ])('answers a press on $pressed with $result: $why', ({ props, pressed, result }) => {
    const onSelectionChange = jest.fn();
    showList({ ...props, onSelectionChange });
    fireEvent.press(screen.getByText(pressed));
    expect(onSelectionChange.mock.calls).toEqual(result ? [[topics(...result)]] : []);
  });

  it('keeps a choice of keys one of keys, and leaves it alone where nothing is to be chosen', () => {
    const onSelectionChange = jest.fn();
    const props = { selectionMode: 'multiple', selectedItems: ['a'], onSelectionChange } as const;
    showList(props);
    fireEvent.press(screen.getByText('b'));
    fireEvent.press(screen.getByText('a'));
    expect(onSelectionChange.mock.calls).toEqual([[['a', 'b']], [[]]]);
    screen.unmount();
    showList({ ...props, selectable: false });
    fireEvent.press(screen.getByText('b'));
    expect(onSelectionChange).toHaveBeenCalledTimes(2);
  });

  it('says what there is instead of chips', () => {
    showList({ data: [], emptyComponent: <OrvikText>None yet</OrvikText> });
    expect(screen.getByText('None yet')).toBeTruthy();
    screen.unmount();
    showList({ data: [], emptyComponent: <OrvikText>None yet</OrvikText>, children: <OrvikText>Add</OrvikText> });
    expect([screen.queryByText('None yet'), screen.queryByText('Add') !== null]).toEqual([null, true]);
  });

  it('scrolls only to a chip that is out of sight', () => {
    const ref = createRef<ChipListHandle>();
    showList({ ref, testID: 'list' });
    const list = screen.getByTestId('list');
    const scrollTo = jest.spyOn(screen.UNSAFE_getByType(ScrollView).instance, 'scrollTo');
    fireEvent(list, 'layout', { nativeEvent: { layout: { width: 300 } } });
    for (const [index, x] of [10, 100, 700].entries()) {
      const wrapper = screen.getAllByRole('checkbox')[index]?.parent?.parent;
      if (wrapper) fireEvent(wrapper, 'layout', { nativeEvent: { layout: { x, width: 80 } } });
    }
    ref.current?.scrollToIndex(1);
    expect(scrollTo).not.toHaveBeenCalled();
    ref.current?.scrollToIndex(-1);
    expect(scrollTo).toHaveBeenLastCalledWith({ x: 684, animated: true });
    fireEvent.scroll(list, { nativeEvent: { contentOffset: { x: 300 } } });
    ref.current?.scrollToIndex(0);
    expect(scrollTo).toHaveBeenLastCalledWith({ x: 0, animated: true });
  });
});

const Remover = ({ children, onImageChange }: PictureEditorProps) =>
  children({ loading: false, showSourceSelection: () => onImageChange(null) });

/** Those who listen hear the name itself. */
const HIDDEN = { includeHiddenElements: true };

describe('an avatar', () => {
  it('shows initials without a picture, and a glyph without a name', () => {
    show(<Avatar source="" text="Mei Ling Tan" />);
    expect(screen.getByText('MT', HIDDEN)).toBeTruthy();
    screen.rerender(<Avatar />);
    expect(screen.getByTestId('icon-material-person', HIDDEN)).toBeTruthy();
  });

  it('shows a removal at once, and follows its source again when that is stored', () => {
    const onImageChange = jest.fn();
    const profile = (source: string) => (
      <PictureEditorContext value={Remover}>
        <Avatar editable text="Mei" source={source} onImageChange={onImageChange} />
      </PictureEditorContext>
    );
    show(profile('https://x.example/me.png'));
    expect([screen.queryByText('M', HIDDEN), screen.queryByText('edit', HIDDEN) !== null]).toEqual([null, true]);
    fireEvent.press(screen.getByRole('button', { name: 'Edit profile picture' }));
    expect(onImageChange).toHaveBeenCalledWith(null);
    expect([screen.queryByText('M', HIDDEN) !== null, screen.queryByText('edit', HIDDEN)]).toEqual([true, null]);
    screen.rerender(profile(''));
    screen.rerender(profile('https://x.example/new.png'));
    expect(screen.queryByText('M', HIDDEN)).toBeNull();
  });

  it('cannot be changed where the app hands in no editor', () => {
    show(<Avatar editable text="Mei" />);
    expect(screen.queryByRole('button')).toBeNull();
  });
});
