import { determineUpdateType } from './updateCheck';

it.each([
  { current: '2.3.1', latest: '2.3.5', type: undefined, why: 'a patch alone is not worth a question' },
  { current: '2.9.5', latest: '2.10.0', type: 'recommended', why: 'the parts are numbers' },
  { current: '2.3.1', latest: '3.0.0', type: 'recommended', why: 'a major version is new' },
  { current: '2.3.1', latest: '2.3.5', minimum: '2.3.2', type: 'force', why: 'the backend stops serving it' },
  { current: '2.4.0', latest: '2.4.0', minimum: '2.5.0', type: undefined, why: 'there is nothing newer' },
  { current: '2.3.1', latest: '2.4.0', minimum: 'soon', type: 'recommended', why: 'the minimum can not be read' },
  { current: '2.3.1', latest: 'newest', type: undefined, why: 'the latest can not be read' },
])('decides on $type from $current to $latest: $why', ({ current, latest, minimum, type }) => {
  expect(determineUpdateType(current, latest, minimum)?.type).toBe(type);
});
