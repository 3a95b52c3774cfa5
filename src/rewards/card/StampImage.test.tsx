import { act, screen } from '@testing-library/react-native';
import { draw } from '@/shared/ui/testing/draw';
import { StampImage } from './StampImage';

it("shows the brand's logo in place of a stamp that can't be had, and a cup in place of both", () => {
  const pictures = ['https://a.test/stamp.png', null, 'https://a.test/logo.png'];
  draw(<StampImage pictures={pictures} size={60} color="#000000" isEarned />);
  for (const uri of ['https://a.test/stamp.png', 'https://a.test/logo.png']) {
    const [image] = screen.UNSAFE_getAllByProps({ cacheProfile: 'immutable' });
    const { source, onError } = image?.props ?? {};
    expect(source).toEqual({ uri });
    act(() => onError());
  }
  expect(screen.UNSAFE_getAllByProps({ name: 'local_cafe' })).not.toHaveLength(0);
});
