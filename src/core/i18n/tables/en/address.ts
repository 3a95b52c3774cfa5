export const address = {
  floor: 'Floor',
  suggestions: 'Suggestions: {{count}}',
  searchFailed: "Suggestions can't be loaded right now. You can go on typing the address.",
  detailsFailed: 'Unable to load address details. Please try a different suggestion or enter the address manually.',
};
