import { areas } from './list';

it.each(['services', 'commands', 'widgets', 'modals', 'tabs', 'routes'] as const)('has no %s of two areas', (part) => {
  const names = areas.flatMap(([, area]) => Object.keys(area[part] ?? {}));
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([]);
});
