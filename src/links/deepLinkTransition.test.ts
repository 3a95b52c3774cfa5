import {
  getDirectNavTarget,
  getTargetCardId,
  getTargetOverlayKey,
  getTargetWidgetKey,
  isDeepLinkTransitionActive,
  setDeepLinkTransitionPending,
  setDirectNavTarget,
} from './deepLinkTransition';

it('knows where a launch leads until it has arrived', () => {
  const read = () => [
    isDeepLinkTransitionActive(),
    getDirectNavTarget(),
    getTargetCardId(),
    getTargetWidgetKey(),
    getTargetOverlayKey(),
  ];
  setDirectNavTarget('widget', 'c1', 'offer');
  expect(read()).toEqual([true, 'widget', 'c1', 'offer', null]);
  setDirectNavTarget('overlay', undefined, undefined, 'machine-auth');
  expect(read()).toEqual([true, 'overlay', null, null, 'machine-auth']);
  setDeepLinkTransitionPending(false);
  expect(read()).toEqual([false, null, null, null, null]);
});
