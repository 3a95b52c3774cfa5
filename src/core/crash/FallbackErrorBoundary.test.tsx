import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { type ErrorRecord, setErrorRecorder } from '@/core/log/logger';
import { crashReporter } from './crashReporter';

function Broken(): never {
  throw new Error('cannot draw');
}

it('keeps a failing part of the screen from taking the rest along, and records why', () => {
  const Boundary = crashReporter.getErrorBoundary();
  const stored: ErrorRecord[] = [];
  setErrorRecorder(async (record) => stored.push(record));
  // React prints what a boundary caught.
  jest.spyOn(console, 'error').mockImplementation(() => undefined);
  render(
    <>
      <Boundary>
        <Text>whole</Text>
      </Boundary>
      <Boundary>
        <Text>lost</Text>
        <Broken />
      </Boundary>
    </>,
  );
  expect(screen.getByText('whole')).toBeTruthy();
  expect(screen.queryByText('lost')).toBeNull();
  expect(stored).toMatchObject([{ data: { error: { message: 'cannot draw' } } }]);
  setErrorRecorder(null);
  jest.restoreAllMocks();
});
