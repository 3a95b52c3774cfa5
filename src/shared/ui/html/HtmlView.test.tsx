import { fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { draw } from '@/shared/ui/testing/draw';
import { FONT_SIZE } from '@/shared/ui/theme/tokens';
import { HtmlView } from './HtmlView';

it('draws a brand’s text in the app’s type and leads its links into the app', async () => {
  const routes = jest.fn();
  const stop = globalEventEmitter.on(Events.NAVIGATION_REQUESTED, routes);
  draw(<HtmlView html={'<h2>Terms</h2><p>Read <a href="https://brand.example/all">all of them</a></p>'} />);
  expect(await screen.findByText('Terms')).toHaveStyle({ fontSize: FONT_SIZE.title1, fontWeight: 'bold' });
  fireEvent.press(screen.getByText('all of them'));
  expect(routes).toHaveBeenCalledWith({
    route: 'BrowserScreen',
    params: { url: 'https://brand.example/all', options: { presentation: 'card' } },
  });
  stop();
});
