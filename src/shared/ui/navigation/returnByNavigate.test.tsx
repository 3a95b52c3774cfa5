import { CommonActions, StackRouter } from '@react-navigation/native';
import { returnByNavigate } from './returnByNavigate';

it('goes back to a screen that lies further down, and opens others on top', () => {
  const original = StackRouter({});
  const router = { ...original, ...returnByNavigate(original) };
  const options = { routeNames: ['List', 'Card'], routeParamList: {}, routeGetIdList: { Card: byCard } };
  const state = router.getInitialState(options);
  const walk = [['Card', 'A'], ['Card', 'B'], ['Card', 'A'], ['List'], ['Card', 'B']] as const;
  const stacks: string[] = [];
  walk.reduce((current, [name, cardId]) => {
    const next = router.getStateForAction(current, CommonActions.navigate(name, { cardId }), options);
    const reached = next && router.getRehydratedState(next, options);
    if (!reached) throw new Error(`No way to ${name}`);
    stacks.push(reached.routes.map(({ params }) => byCard({ params }) ?? 'list').join(' '));
    return reached;
  }, state);
  expect(stacks).toEqual(['list A', 'list A B', 'list A', 'list', 'list B']);
});

function byCard({ params }: { params?: object }): string | undefined {
  return params && 'cardId' in params && typeof params.cardId === 'string' ? params.cardId : undefined;
}
