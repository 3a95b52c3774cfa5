import { combineReducers, type UnknownAction } from '@reduxjs/toolkit';
import dnd, * as holds from './dnd';
import offerUI, * as offers from './offerUI';
import personUI, * as persons from './personUI';

const reducer = combineReducers({ dnd, offerUI, personUI });
const stateAfter = (...actions: UnknownAction[]) => actions.reduce(reducer, reducer(undefined, { type: 'start' }));

describe('do-not-disturb holds', () => {
  const { lock, release, markQueued } = holds;

  it.each([
    { why: 'two holds need two releases', actions: [lock('a'), lock('a'), release('a')], locks: ['a'] },
    { why: 'the last release ends the entry', actions: [lock('a'), release('a')], locks: [] },
    { why: 'a release of nothing leaves the others', actions: [lock('a'), release('b')], locks: ['a'] },
    { why: 'a release without a context ends all', actions: [lock('*'), lock('a'), lock('a'), release()], locks: [] },
  ])('$why', ({ actions, locks }) => {
    expect(holds.selectLocks(stateAfter(...actions))).toEqual(locks);
  });

  it('hold every context with "*"', () => {
    const state = stateAfter(lock('*'));
    expect(holds.selectIsLocked('notification')(state)).toBe(true);
    expect(holds.selectIsGloballyLocked(state)).toBe(true);
    expect(holds.selectIsLocked('notification')(stateAfter(lock('modal')))).toBe(false);
  });

  it('queue each engagement once, until anything is released', () => {
    const queued = [markQueued('e1'), markQueued('e2'), markQueued('e1'), lock('modal')];
    expect(holds.selectQueuedEngagements(stateAfter(...queued))).toEqual(['e1', 'e2']);
    expect(holds.selectIsQueued('e2')(stateAfter(...queued))).toBe(true);
    expect(holds.selectQueuedEngagements(stateAfter(...queued, release('payment')))).toEqual([]);
  });

  it('are summed up by context, not by hold', () => {
    const summary = holds.selectDNDState(stateAfter(lock('*'), lock('*'), lock('modal'), markQueued('e1')));
    expect(summary).toEqual({
      lockedContexts: 2,
      queuedEngagements: 1,
      isGloballyLocked: true,
      locks: ['*', 'modal'],
      queued: ['e1'],
    });
  });
});

it('lays filters over those already set, and turns the order round', () => {
  const { setFilters, toggleSortOrder } = offers;
  const filters = [setFilters({ kind: 'ticket' }), setFilters({ card: 'c1' }), setFilters({ kind: 'voucher' })];
  const state = stateAfter(...filters, toggleSortOrder());
  expect(offers.selectOfferFilters(state)).toEqual({ kind: 'voucher', card: 'c1' });
  expect(offers.selectOfferSorting(state)).toEqual({ sortBy: 'created', sortOrder: 'asc' });
});

describe('profile editing', () => {
  const { selectPerson, setProfileEditing, setProfileHasUnsavedChanges, setProfileValidationError } = persons;
  const editing = [
    selectPerson('p1'),
    setProfileEditing(true),
    persons.setProfileActiveTab('contact'),
    setProfileHasUnsavedChanges(true),
    setProfileValidationError({ field: 'email', error: 'invalid' }),
  ];
  const untouched = { isEditing: false, activeTab: 'contact', hasUnsavedChanges: false, validationErrors: {} };

  it.each([
    { why: 'another person', action: selectPerson('p2') },
    { why: 'the end of editing', action: setProfileEditing(false) },
  ])('is dropped with $why', ({ action }) => {
    expect(persons.selectProfileUI(stateAfter(...editing, action))).toEqual(untouched);
  });

  it('survives choosing the same person again', () => {
    expect(persons.selectProfileIsEditing(stateAfter(...editing, selectPerson('p1')))).toBe(true);
  });

  it('can be saved once no field is wrong', () => {
    expect(persons.selectCanSaveProfile(stateAfter(...editing))).toBe(false);
    expect(persons.selectCanSaveProfile(stateAfter(...editing, persons.clearProfileValidationError('email')))).toBe(
      true,
    );
  });
});
