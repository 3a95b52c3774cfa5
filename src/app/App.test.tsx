import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { AppWithErrorBoundary } from './App';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
// The modes have tests of their own; here one of them is drawn, or fails to be.
const mockReception = jest.fn(() => <Text>Welcome</Text>);
jest.mock('./reception/ReceptionApp', () => ({ ReceptionApp: () => mockReception() }));

it('offers another try when its screens cannot be drawn', async () => {
  // React prints what a boundary caught.
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  mockReception.mockImplementation(() => {
    throw new Error('A record that no screen expects');
  });
  render(<AppWithErrorBoundary />);
  const retry = await screen.findByRole('button', { name: 'Try again' });
  mockReception.mockImplementation(() => <Text>Welcome</Text>);
  fireEvent.press(retry);
  expect(await screen.findByText('Welcome')).toBeTruthy();
  jest.restoreAllMocks();
});
