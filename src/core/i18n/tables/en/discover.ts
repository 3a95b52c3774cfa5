export const discover = {
  title: 'Discover',
  emptyTitle: 'No Content Yet',
  emptyText: 'Pull down or tap refresh to check for new content',
  topics_one: '{{count}} topic available to explore',
  topics_other: '{{count}} topics available to explore',
  topic: {
    forYou: 'For You',
    newThisWeek: 'New This Week',
    nearYou: 'Near You',
    yourBrands: 'Your Brands',
    endingSoon: 'Ending Soon',
    trending: 'Trending',
  },
};
