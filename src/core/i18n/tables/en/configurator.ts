export const configurator = {
  pleaseComplete: 'Please choose: {{category}}',
  removePiece: 'Remove this one',
  addPiece: 'Add another one',
  chosen: 'Chosen',
};
