/**
 * How the classes that carry out actions describe their verbs: for developers, and for whoever wants to know
 * whether a command would do before it runs. No run asks, the handlers look at their data themselves.
 *
 * Hardly anybody asks, so each class has its table in a file of its own that is loaded only then. Such a file
 * imports types and what the first screen needs anyway: the browser would load all else with that screen.
 */
import type { PlainObject } from '@/core/util/objects';
import type { ResolvedActionContext } from '../../types';

export const ActionFieldType = {
  TEXT: 'text',
  NUMBER: 'number',
  BOOLEAN: 'boolean',
  SELECT: 'select',
  EMAIL: 'email',
  URL: 'url',
  PASSWORD: 'password',
  TEXTAREA: 'textarea',
  DATE: 'date',
  TIME: 'time',
  DATETIME: 'datetime',
  TEL: 'tel',
  MOBILE: 'mobile',
  CHECKBOX: 'checkbox',
  RADIO: 'radio',
  SWITCH: 'switch',
  OBJECT: 'object',
  ARRAY: 'array',
} as const;
export type ActionFieldType = (typeof ActionFieldType)[keyof typeof ActionFieldType];

export interface FieldDescriptor {
  /** With dots where it lies in another: "options.avoidTolls". */
  readonly name: string;
  readonly type: ActionFieldType;
  readonly label: string;
  readonly required?: boolean;
  /** An example, no default. */
  readonly placeholder?: string;
  /** The values of a select. */
  readonly options?: readonly string[];
}

export type ContextName = 'card' | 'cardMasterId' | 'place' | 'person' | 'cardMaster' | 'spot';

/** Names of what a command needs: records that it is about, and fields of its data. */
export interface RuleSet {
  readonly context?: readonly ContextName[];
  /** Have to be there. */
  readonly data?: readonly string[];
  /** Lists with something in them. */
  readonly arrays?: readonly string[];
  /** Texts with something in them. */
  readonly strings?: readonly string[];
  readonly numbers?: readonly string[];
  /** Of each group one is enough. */
  readonly oneOf?: readonly (readonly string[])[];
  readonly enums?: readonly {
    readonly field: string;
    readonly values: readonly unknown[];
    readonly message?: string;
  }[];
}

export interface ValidationIssue {
  readonly field: string;
  readonly message: string;
  readonly code: string;
}

export interface Verdict {
  readonly isValid: boolean;
  readonly errors: readonly ValidationIssue[];
  readonly warnings: readonly ValidationIssue[];
}

export interface ValidationResult extends Verdict {
  /** What was found for the command; empty where nobody has looked. */
  readonly context: ResolvedActionContext;
}

/** A rule in a class's own words. Of those for one field the first that doesn't hold is told. */
export interface OwnCheck extends ValidationIssue {
  readonly holds: (data: PlainObject, context: ResolvedActionContext) => unknown;
}

export interface VerbDescriptor {
  readonly action: string;
  readonly description: string;
  readonly validation?: RuleSet;
  readonly checks?: readonly OwnCheck[];
  readonly fields: readonly FieldDescriptor[];
}

/** What the file of a class's table exports. */
export interface VerbTable {
  readonly verbs: readonly VerbDescriptor[];
  /** For a class that refuses the verbs that it doesn't list; the verb is added to the message. */
  readonly unsupported?: Omit<ValidationIssue, 'field'>;
}
