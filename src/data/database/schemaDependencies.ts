/**
 * A report on which schema refers to which, for whoever changes the schemas.
 *
 * Nothing in the app depends on its verdict. The registry has the records first, before the
 * types that they hold, so the order that the report asks for is never met there.
 */
import { logger } from '@/core/log/logger';
import { allSchemas } from '@/data/database/schemas';
import type { ObjectSchema, PropertyDefinition } from '@/platform/database/types';

const log = logger('SchemaDependencyValidator');

type DependencyType = 'direct' | 'optional' | 'list';

export interface SchemaDependencyNode {
  name: string;
  schema: ObjectSchema;
  /** The types that the schema refers to, in order of first reference. */
  dependencies: string[];
  /** The types that refer to it. */
  dependents: string[];
  /** 0 for a schema that refers to none, else one more than the highest level below it. */
  level: number;
  isEmbedded: boolean;
}
export interface SchemaDependencyEdge {
  from: string;
  to: string;
  type: DependencyType;
  propertyName: string;
}
export interface SchemaDependencyGraph {
  nodes: SchemaDependencyNode[];
  edges: SchemaDependencyEdge[];
  /** Schema names by level. */
  levels: string[][];
}
export interface SchemaValidationIssue {
  type: string;
  schemaName: string;
  dependency?: string;
  message: string;
  suggestion: string;
}
export interface SchemaValidationStatistics {
  totalSchemas: number;
  embeddedSchemas: number;
  relationshipSchemas: number;
  maxDependencyDepth: number;
  circularDependencies: number;
  orphanedSchemas: number;
}
export interface SchemaValidationResult {
  isValid: boolean;
  errors: SchemaValidationIssue[];
  warnings: SchemaValidationIssue[];
  dependencyGraph: SchemaDependencyGraph;
  statistics: SchemaValidationStatistics;
}

const PRIMITIVES: ReadonlySet<string> = new Set([
  'string',
  'int',
  'float',
  'double',
  'bool',
  'date',
  'data',
  'object',
  'mixed',
]);
/** Records that stand for themselves: nothing needs to refer to them. */
const ROOT_ENTITIES: ReadonlySet<string> = new Set([
  'Person',
  'Card',
  'CardMaster',
  'Offer',
  'Reward',
  'Message',
  'Place',
  'Merchant',
  'Settings',
  'Installation',
  'Permission',
]);
const MANY_DEPENDENCIES = 5;
const NO_STATISTICS: SchemaValidationStatistics = {
  totalSchemas: 0,
  embeddedSchemas: 0,
  relationshipSchemas: 0,
  maxDependencyDepth: 0,
  circularDependencies: 0,
  orphanedSchemas: 0,
};

const typeOf = (definition: PropertyDefinition): string =>
  typeof definition === 'string' ? definition : definition.type;
const elementOf = (definition: PropertyDefinition): string =>
  typeof definition === 'string' ? '' : (definition.objectType ?? '');

export class SchemaDependencyValidator {
  readonly schemaMap = new Map<string, ObjectSchema>();
  dependencyGraph: SchemaDependencyGraph = { nodes: [], edges: [], levels: [] };

  constructor(private readonly schemas: readonly (ObjectSchema | undefined)[] = allSchemas) {}

  async validateSchemas(): Promise<SchemaValidationResult> {
    const errors: SchemaValidationIssue[] = [];
    const warnings: SchemaValidationIssue[] = [];
    let statistics = NO_STATISTICS;
    try {
      this.initializeSchemaMap();
      this.buildDependencyGraph();
      errors.push(...this.validateDependencies(), ...this.validateOrdering(), ...this.detectCircularDependencies());
      warnings.push(...this.generateWarnings());
      statistics = this.calculateStatistics();
    } catch (cause) {
      errors.push({
        type: 'invalid_reference',
        schemaName: 'unknown',
        message: `Validation failed: ${cause instanceof Error ? cause.message : 'Unknown error'}`,
        suggestion: 'Check schema definitions for syntax errors',
      });
    }
    return { isValid: !errors.length, errors, warnings, dependencyGraph: this.dependencyGraph, statistics };
  }

  initializeSchemaMap(): void {
    this.schemaMap.clear();
    for (const schema of this.schemas) {
      if (!schema?.name) throw new Error('Invalid schema found: missing name property');
      this.schemaMap.set(schema.name, schema);
    }
    log.debug('Initialized schema map', { count: this.schemaMap.size });
  }

  buildDependencyGraph(): void {
    const nodes = [...this.schemaMap].map(
      ([name, schema]): SchemaDependencyNode => ({
        name,
        schema,
        dependencies: this.extractDependencies(schema),
        dependents: [],
        level: 0,
        isEmbedded: schema.embedded === true,
      }),
    );
    const byName = new Map(nodes.map((node) => [node.name, node]));
    const edges = nodes.flatMap(({ name, schema, dependencies }) =>
      dependencies.map((to): SchemaDependencyEdge => {
        byName.get(to)?.dependents.push(name);
        return {
          from: name,
          to,
          type: this.getDependencyType(schema, to),
          propertyName: this.getPropertyNameForDependency(schema, to),
        };
      }),
    );
    this.calculateDependencyLevels(nodes);
    this.dependencyGraph = { nodes, edges, levels: [] };
    this.organizeLevels();
  }

  extractDependencies(schema: ObjectSchema): string[] {
    const types = Object.values(schema.properties ?? {}).flatMap((definition) => {
      const type = typeOf(definition).replace(/\?$/, '');
      const reference = this.isCustomType(type) ? type : elementOf(definition);
      return this.isCustomType(reference) ? [reference] : [];
    });
    return [...new Set(types)];
  }

  isCustomType(name: string): boolean {
    return !PRIMITIVES.has(name) && this.schemaMap.has(name);
  }

  getDependencyType(schema: ObjectSchema, dependency: string): DependencyType {
    return this.firstReference(schema, dependency)?.type ?? 'direct';
  }

  getPropertyNameForDependency(schema: ObjectSchema, dependency: string): string {
    return this.firstReference(schema, dependency)?.property ?? 'unknown';
  }

  calculateDependencyLevels(nodes: readonly SchemaDependencyNode[]): void {
    const byName = new Map(nodes.map((node) => [node.name, node]));
    const finished = new Set<string>();
    const path = new Set<string>();
    const levelOf = (node: SchemaDependencyNode): number => {
      if (path.has(node.name)) return 0;
      if (finished.has(node.name)) return node.level;
      path.add(node.name);
      const below = node.dependencies.flatMap((name) => byName.get(name) ?? []).map(levelOf);
      node.level = below.length ? 1 + Math.max(...below) : 0;
      path.delete(node.name);
      finished.add(node.name);
      return node.level;
    };
    nodes.forEach(levelOf);
  }

  organizeLevels(): void {
    const { nodes } = this.dependencyGraph;
    const depth = Math.max(-1, ...nodes.map(({ level }) => level));
    this.dependencyGraph.levels = Array.from({ length: depth + 1 }, (_, level) =>
      nodes.filter((node) => node.level === level).map(({ name }) => name),
    );
  }

  /** Types that nobody registered are no dependencies in the graph, so the declarations are asked. */
  validateDependencies(): SchemaValidationIssue[] {
    return this.dependencyGraph.nodes.flatMap(({ name, schema }) => {
      const types = Object.values(schema.properties ?? {}).map((definition) =>
        (elementOf(definition) || typeOf(definition)).replace(/[?[\]]+$/, ''),
      );
      const missing = types.filter((type) => !PRIMITIVES.has(type) && !this.schemaMap.has(type));
      return [...new Set(missing)].map((dependency) => ({
        type: 'missing_dependency',
        schemaName: name,
        dependency,
        message: `Schema '${name}' references missing dependency '${dependency}'`,
        suggestion: `Add schema definition for '${dependency}' or remove the reference`,
      }));
    });
  }

  validateOrdering(): SchemaValidationIssue[] {
    const positions = new Map([...this.schemaMap.keys()].map((name, position) => [name, position]));
    const positionOf = (name: string): number => positions.get(name) ?? -1;
    return this.dependencyGraph.edges
      .filter(({ from, to }) => positionOf(to) > positionOf(from))
      .map(({ from, to }) => ({
        type: 'ordering_violation',
        schemaName: from,
        dependency: to,
        message: `Schema '${from}' appears before its dependency '${to}' in schema order`,
        suggestion: `Move '${to}' before '${from}' in the allSchemas array`,
      }));
  }

  detectCircularDependencies(): SchemaValidationIssue[] {
    const byName = new Map(this.dependencyGraph.nodes.map((node) => [node.name, node]));
    const finished = new Set<string>();
    const issues: SchemaValidationIssue[] = [];
    const visit = (name: string, path: readonly string[]): void => {
      const start = path.indexOf(name);
      if (start >= 0) {
        issues.push({
          type: 'circular_dependency',
          schemaName: name,
          message: `Circular dependency detected: ${[...path.slice(start), name].join(' → ')}`,
          suggestion: 'Break the circular dependency by using optional references or restructuring schemas',
        });
        return;
      }
      if (finished.has(name)) return;
      for (const dependency of byName.get(name)?.dependencies ?? []) visit(dependency, [...path, name]);
      finished.add(name);
    };
    for (const name of byName.keys()) visit(name, []);
    return issues;
  }

  generateWarnings(): SchemaValidationIssue[] {
    const unused = this.orphans().map(({ name }) => ({
      type: 'unused_schema',
      schemaName: name,
      message: `Schema '${name}' is not referenced by any other schema`,
      suggestion: 'Verify if this schema is actually needed or if references are missing',
    }));
    const complex = this.dependencyGraph.nodes
      .filter(({ dependencies }) => dependencies.length > MANY_DEPENDENCIES)
      .map(({ name, dependencies }) => ({
        type: 'complex_dependency',
        schemaName: name,
        message: `Schema '${name}' has ${dependencies.length} dependencies`,
        suggestion: 'Consider breaking down complex schemas for better maintainability',
      }));
    return [...unused, ...complex];
  }

  isRootEntity(name: string): boolean {
    return ROOT_ENTITIES.has(name);
  }

  calculateStatistics(): SchemaValidationStatistics {
    const { nodes, levels } = this.dependencyGraph;
    const embeddedSchemas = nodes.filter(({ isEmbedded }) => isEmbedded).length;
    return {
      totalSchemas: nodes.length,
      embeddedSchemas,
      relationshipSchemas: nodes.length - embeddedSchemas,
      maxDependencyDepth: Math.max(0, levels.length - 1),
      circularDependencies: this.detectCircularDependencies().length,
      orphanedSchemas: this.orphans().length,
    };
  }

  generateReport({ isValid, errors, warnings, statistics }: SchemaValidationResult): string {
    const section = (title: string, issues: readonly SchemaValidationIssue[]): string[] =>
      issues.length
        ? [
            `## ${title}`,
            ...issues.flatMap(({ type, message, suggestion }) => [
              `- **${type}**: ${message}`,
              ...(suggestion ? [`  - *Suggestion:* ${suggestion}`] : []),
            ]),
            '',
          ]
        : [];
    return [
      '# Schema Dependency Validation Report',
      '',
      `**Status:** ${isValid ? '✅ VALID' : '❌ INVALID'}`,
      `**Total Schemas:** ${statistics.totalSchemas}`,
      `**Errors:** ${errors.length}`,
      `**Warnings:** ${warnings.length}`,
      '',
      ...section('Errors', errors),
      ...section('Warnings', warnings),
      '## Statistics',
      `- Total Schemas: ${statistics.totalSchemas}`,
      `- Embedded Schemas: ${statistics.embeddedSchemas}`,
      `- Relationship Schemas: ${statistics.relationshipSchemas}`,
      `- Max Dependency Depth: ${statistics.maxDependencyDepth}`,
      `- Orphaned Schemas: ${statistics.orphanedSchemas}`,
    ].join('\n');
  }

  private orphans(): SchemaDependencyNode[] {
    return this.dependencyGraph.nodes.filter(({ name, dependents }) => !dependents.length && !this.isRootEntity(name));
  }

  private firstReference(
    schema: ObjectSchema,
    dependency: string,
  ): { property: string; type: DependencyType } | undefined {
    for (const [property, definition] of Object.entries(schema.properties ?? {})) {
      if (typeOf(definition) === `${dependency}?`) return { property, type: 'optional' };
      if (typeOf(definition) === dependency) return { property, type: 'direct' };
      if (elementOf(definition) === dependency) return { property, type: 'list' };
    }
    return undefined;
  }
}

export const validateSchemaDependencies = (): Promise<SchemaValidationResult> =>
  new SchemaDependencyValidator().validateSchemas();

export const getSchemaDependencyGraph = async (): Promise<SchemaDependencyGraph> =>
  (await validateSchemaDependencies()).dependencyGraph;

export async function runSchemaValidation(): Promise<void> {
  const { isValid, errors, warnings } = await validateSchemaDependencies();
  if (isValid) log.info('All schema dependencies are valid');
  else log.error('Schema validation failed', { errors: errors.length, warnings: warnings.length });
}
