import { act, render } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import type { WebViewProps } from '@/platform/webView/types';
import { requestSSO } from './requestSSO';
import { SSOWebViewOverlay } from './SSOWebViewOverlay';

let page: WebViewProps | undefined;
const mockRunScript = jest.fn();
jest.mock('@/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    const { useImperativeHandle } = jest.requireActual<typeof import('react')>('react');
    page = props;
    useImperativeHandle(props.ref, () => ({ runScript: mockRunScript }) as never);
    return null;
  },
}));

it('takes no error page for a sign-on, and logs in where a refusal shows the login', async () => {
  const site = 'https://shop.example/home';
  render(<SSOWebViewOverlay />);
  const answered = jest.fn();
  let answer: Promise<void> | undefined;
  act(() => {
    answer = requestSSO('shop', globalEventEmitter, { uri: site, successUri: site, injectJS: 'go()' }).then(answered);
  });
  act(() => page?.onLoad?.(site, true));
  await act(async () => undefined);
  // On that site alone: the page may lead on before the script runs.
  expect(mockRunScript.mock.calls).toEqual([[expect.stringContaining('go()'), site]]);
  expect(answered).not.toHaveBeenCalled();
  act(() => page?.onLoad?.(site, false));
  await answer;
  expect(answered).toHaveBeenCalled();
});
