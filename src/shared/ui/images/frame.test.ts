import { firstFrame, follow, type Target } from './frame';

const FILE = 'file:///photo.jpg';
const signed = (link: string, imageId = 'i1', sourceKey = 'card1'): Target => ({ link, imageId, sourceKey });

it.each<{ stays: boolean; before: Target; after: Target; why: string }>([
  { stays: true, before: signed('old'), after: signed('new'), why: 'the same picture under a fresh link' },
  { stays: true, before: signed(FILE, undefined), after: signed('up', 'i2'), why: 'the photo has been uploaded' },
  { stays: true, before: signed('a'), after: signed('a', 'i1', 'card2'), why: 'two cards with one picture' },
  { stays: false, before: signed('old'), after: signed('new', 'i2'), why: 'the person chose another picture' },
  { stays: false, before: signed('old'), after: signed('new', 'i1', 'card2'), why: 'a row was used again' },
  { stays: false, before: { link: 'a' }, after: { link: 'b' }, why: 'nobody says what is pictured' },
])('keeps a loaded picture until the next is there: $stays, $why', ({ stays, before, after }) => {
  const loaded = { ...firstFrame(before), shown: before };
  const next = follow(loaded, after);
  expect(next.generation).toBe(stays ? 0 : 1);
  expect(Boolean(next.shown)).toBe(stays);
});

it('keeps the first picture through several links, and none of another card', () => {
  const first = signed('a');
  const waiting = follow({ ...firstFrame(first), shown: first }, signed('b'));
  expect(follow(waiting, signed('c'))).toMatchObject({ generation: 0, shown: first });
  expect(follow(waiting, signed('b', 'i1', 'card2'))).toMatchObject({ generation: 1 });
});

it('goes on with a fresh link that comes back from the stored card', () => {
  const expired = { ...firstFrame({ link: 'old' }), freshLink: 'new' };
  expect(follow(expired, { link: 'new' })).toMatchObject({ link: 'new', generation: 0, freshLink: undefined });
});
