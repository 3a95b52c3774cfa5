export const browser = {
  loadError: "This page couldn't be opened",
  shareTitle: 'Share this page',
  shareMessage: 'Have a look at this: {{url}}',
  share: 'Share',
  openOutside: 'Open in the browser',
  hideToolbar: 'Hide the toolbar',
  holdToClose: 'Long press to close',
  startPage: 'Start page',
  bagWithCount: 'Bag, {{count}}',
};
