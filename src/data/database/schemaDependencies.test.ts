import type { ObjectSchema } from '@/platform/database/types';
import { SchemaDependencyValidator, validateSchemaDependencies } from './schemaDependencies';
import * as registry from './schemas';

const validate = (...schemas: (ObjectSchema | undefined)[]) => new SchemaDependencyValidator(schemas).validateSchemas();
const summary = (issues: ReadonlyArray<{ type: string; schemaName: string }>) =>
  issues.map(({ type, schemaName }) => `${type} ${schemaName}`);

it('finds every type of the app registered, after the records that use it', async () => {
  const { isValid, errors, warnings, dependencyGraph, statistics } = await validateSchemaDependencies();
  expect(isValid).toBe(false);
  expect(new Set(errors.map(({ type }) => type))).toEqual(new Set(['ordering_violation']));
  expect(statistics).toMatchObject({ totalSchemas: 115, embeddedSchemas: 91, circularDependencies: 0 });
  expect(dependencyGraph.edges).toContainEqual({
    from: 'Person',
    to: 'Email',
    type: 'list',
    propertyName: 'emailList',
  });
  expect(summary(warnings)).toEqual(expect.arrayContaining(['unused_schema PlaceList', 'complex_dependency Card']));
  expect(summary(warnings)).not.toContain('unused_schema Sharing');
});

it('reports missing types, circles and levels', async () => {
  const { errors, dependencyGraph } = await validate(
    { name: 'Leaf', embedded: true, properties: { text: 'string?' } },
    { name: 'A', properties: { first: 'Leaf?', second: 'Leaf', b: 'B?' } },
    { name: 'B', properties: { list: { type: 'list', objectType: 'A' }, lost: 'Lost[]' } },
  );
  expect(errors.map(({ message }) => message)).toEqual([
    "Schema 'B' references missing dependency 'Lost'",
    "Schema 'A' appears before its dependency 'B' in schema order",
    'Circular dependency detected: A → B → A',
  ]);
  expect(dependencyGraph.levels).toEqual([['Leaf'], ['B'], ['A']]);
  expect(dependencyGraph.edges).toContainEqual({ from: 'A', to: 'Leaf', type: 'optional', propertyName: 'first' });
});

it('stops at an entry that is missing, and says so in its report', async () => {
  const result = await validate(undefined);
  expect(result).toMatchObject({ isValid: false, statistics: { totalSchemas: 0 } });
  expect(new SchemaDependencyValidator().generateReport(result).split('\n')).toEqual(
    expect.arrayContaining([
      '**Status:** ❌ INVALID',
      '- **invalid_reference**: Validation failed: Invalid schema found: missing name property',
      '  - *Suggestion:* Check schema definitions for syntax errors',
    ]),
  );
});

it('knows a registry that is empty or has a name twice', () => {
  const schema = { name: 'A', properties: {} } as never;
  expect(registry.validateSchemaDependencies()).toEqual({ isValid: true, issues: [] });
  expect(registry.validateSchemaDependencies([])).toEqual({ isValid: false, issues: ['No schemas defined'] });
  expect(registry.validateSchemaDependencies([schema, schema]).issues).toEqual(['Duplicate schema name: A']);
});
