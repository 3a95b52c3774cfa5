export const discover = {
  title: 'Discover',
  cardsAvailable: '{{total}} cards available',
  emptyTitle: 'No Content Yet',
  emptyText: 'Pull down or tap refresh to check for new content',
  topics_one: '{{count}} topic available to explore',
  topics_other: '{{count}} topics available to explore',
};
