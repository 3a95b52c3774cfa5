export const configurator = {
  pleaseComplete: 'Please choose: {{category}}',
  removePiece: 'Take this one away',
  addPiece: 'Add another one',
  chosen: 'Chosen',
};
