export const places = {
  openingHours: { title: 'Opening hours' },
  at: "You're at {{name}}",
  nearest: 'Nearest {{name}}',
  empty: { title: 'Add a place', description: 'See this card first when you are there.' },
  eta: {
    duration: '{{count}} min',
    meters: '{{value}} m',
    kilometers: '{{value}} km',
    chooseApp: 'Open directions in',
    directions: 'Directions, {{time}}',
  },
  detail: {
    open24Hours: 'Open 24 hours',
    closesAt: 'Open until {{time}}',
    openNow: 'Open now',
    opensAt: 'Opens at {{time}}',
    opensOn: 'Opens {{day}} at {{time}}',
    closedNow: 'Closed',
  },
};
