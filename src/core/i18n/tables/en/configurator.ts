export const configurator = {
  pleaseComplete: 'Please choose: {{category}}',
  chosen: 'Chosen',
};
