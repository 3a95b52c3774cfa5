import { calendar } from './index';

jest.mock('react-native', () => ({ Platform: { OS: 'android' }, Linking: {} }));
jest.mock('expo-calendar/legacy', () => {
  const event = { id: '7', calendarId: '1', title: 'Yoga', startDate: '2026-03-02T18:00:00.000Z' };
  const occurrence = { ...event, endDate: '2026-03-02T19:00:00.000Z' };
  return {
    getEventAsync: async () => ({ ...event, endDate: '' }),
    getEventsAsync: async () => [{ ...occurrence, id: '8', endDate: '2026-03-02T23:00:00.000Z' }, occurrence],
  };
});

it('finds an event that repeats for ever, for which Android keeps no end', async () => {
  expect(await calendar.find('7')).toMatchObject({ title: 'Yoga', endDate: '2026-03-02T19:00:00.000Z' });
});
