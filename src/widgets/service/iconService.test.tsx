import { IconService } from './iconService';

it('finds icons by parts of their names, and what they are for', () => {
  const icons = new IconService();
  expect(icons.searchIcons('SHOPPING-BAG')[0]).toMatchObject({ name: 'shopping-bag', type: 'tesvo' });
  expect(icons.getIcon('arrow_back', 'material')).toMatchObject({ category: 'navigation' });
  expect(icons.getIcon('user')?.tags).toContain('profile');
  expect(icons.getIcon('hologram')).toBeNull();
  expect(icons.getIconsByCategory('communication').map(({ name }) => name)).toContain('message');
});

it('keeps the thousand icons that were read last', () => {
  const icons = new IconService();
  const names = icons.searchIcons('', 'material').map(({ name }) => name);
  for (const name of [...names.slice(0, 1000), names[0] ?? '', names[1000] ?? '']) icons.getIcon(name, 'material');
  expect(icons.getCacheStats()).toEqual({ size: 1000, totalAccess: 1001 });
  icons.getIcon(names[0] ?? '', 'material');
  expect(icons.getCacheStats().totalAccess).toBe(1002);
});
