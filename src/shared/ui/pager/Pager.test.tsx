import { act, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { Text } from 'react-native';
import { draw } from '@/shared/ui/testing/draw';
import { Pager, type PagerHandle } from './Pager';

jest.mock('react-native-reanimated-carousel', () => {
  throw new Error('The network is gone');
});

it('is turned by dots and buttons where what draws its neighbours can’t be had', async () => {
  const pager = createRef<PagerHandle>();
  const onSettle = jest.fn();
  const items = ['Latte', 'Mocha', 'Tea'];
  const renderItem = (name: string) => <Text>{name}</Text>;
  draw(
    <Pager
      ref={pager}
      {...{ items, renderItem, onSettle }}
      firstIndex={1}
      width={300}
      height={400}
      parallaxOffset={0}
    />,
  );
  expect(await screen.findByText('Mocha')).toBeTruthy();
  act(() => pager.current?.scrollTo(2));
  expect(screen.getByText('Tea')).toBeTruthy();
  expect(screen.queryByText('Mocha')).toBeNull();
  expect(pager.current?.currentIndex()).toBe(2);
  expect(onSettle).toHaveBeenCalledWith(2);
});
