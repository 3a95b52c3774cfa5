export const ticket = {
  screen: {
    title: 'Tickets',
  },
  list: {
    upcoming: 'Upcoming',
    past: 'Past',
  },
  time: {
    checkedIn: 'Checked in',
    now: 'On now',
    transferred: 'Given away',
  },
  checkIn: {
    scanHint: 'Scan the code at the entrance',
    tagHint:
      'Hold the top of your phone close to the tag at the entrance. Only a printed code there? Scan it from your wallet.',
    failed: "The check-in didn't work. Please try again.",
  },
  calendarFailed: "The ticket couldn't be added to your calendar.",
  a11y: {
    calendar: 'Add to calendar',
    share: 'Give the ticket to someone',
    expand: 'Show all {{total}} tickets',
    collapse: 'Stack the tickets again',
    directions: 'Directions to {{address}}',
  },
  front: {
    date: 'Date',
    time: 'Time',
    venue: 'Place',
    admits: 'Entries left',
    venueTime: '{{time}} in {{place}}',
  },
  fields: {
    admit: 'Admits',
    hall: 'Hall',
    row: 'Row',
    seat: 'Seat',
    gate: 'Gate',
    section: 'Section',
    table: 'Table',
    level: 'Level',
    holder: 'Holder',
  },
};
