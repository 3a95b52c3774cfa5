import { ActionFieldType, type FieldDescriptor, type Verdict } from '@/actions/command/tables/verbTable';
import type { CommandEntry } from '@/actions/service/commandRegistry';
import { getPartyServices } from '@/core/services';
import { mergeObject, type PlainObject } from '@/core/util/objects';

export const nameOf = ({ object, action }: Pick<CommandEntry, 'object' | 'action'>): string => `${object}.${action}`;

const BLANKS: Readonly<Partial<Record<ActionFieldType, unknown>>> = {
  [ActionFieldType.NUMBER]: 0,
  [ActionFieldType.BOOLEAN]: false,
  [ActionFieldType.OBJECT]: {},
  [ActionFieldType.ARRAY]: [],
};

const draftField = ({ name, type, placeholder, options }: FieldDescriptor): PlainObject => {
  const value = options?.[0] ?? BLANKS[type] ?? placeholder ?? '';
  return name.split('.').reduceRight<unknown>((inner, key) => ({ [key]: inner }), value) as PlainObject;
};

/** The command with the data that it can't do without, to be filled in. */
export function draftOf({ object, action, fields }: CommandEntry): PlainObject {
  const data = fields.filter(({ required }) => required).map(draftField);
  return { object, action, data: data.reduce(mergeObject, {}), context: { cardId: '' } };
}

/** Whether anybody carries it out, and then what their class has against it. */
export async function checkBeforeRun(command: PlainObject): Promise<Verdict> {
  const { actionService } = getPartyServices();
  const verdict = actionService.validate(command);
  const { object, action } = command;
  if (!verdict.isValid || typeof object !== 'string' || typeof action !== 'string') return verdict;
  return (await actionService.commandRegistry.getCommand(object, action)?.validate(command)) ?? verdict;
}
