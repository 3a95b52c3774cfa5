/**
 * Reads query texts such as `state == $0 && (endTime == null || ANY tags.user CONTAINS[c] $1)`.
 *
 * What one and the same element of a list has to meet stands in brackets behind it, where `$.` leads back to the
 * record: `ANY stamps (kind == "own" && createdAt > $.seenAt)`.
 */

export type Operand =
  | { readonly path: readonly string[] }
  | { readonly argument: number }
  | { readonly literal: string | number | boolean | null };

export type Operator = '==' | '!=' | '<' | '<=' | '>' | '>=' | 'IN' | 'CONTAINS' | 'BEGINSWITH';

export type Condition =
  | { readonly all: readonly Condition[] }
  | { readonly any: readonly Condition[] }
  | { readonly not: Condition }
  | { readonly always: boolean }
  | { readonly some: readonly string[]; readonly where: Condition }
  | {
      readonly operator: Operator;
      readonly ignoreCase: boolean;
      readonly left: Operand;
      readonly right: Operand;
    };

const TOKEN =
  /\s*(?:(?<symbol>&&|\|\||[=!<>]=|<>|[=<>!()])|(?<modifier>\[c\])|\$(?<argument>\d+)|(?<number>-?\d+(?:\.\d+)?)|"(?<double>(?:[^"\\]|\\.)*)"|'(?<single>(?:[^'\\]|\\.)*)'|(?<word>[\w$@]+(?:\.[\w$@]+)*))/y;

interface Token {
  /** Symbols and words as written; empty for values, which hold theirs in `operand`. */
  readonly text: string;
  readonly operand?: Operand;
}

const OPERATORS: Readonly<Record<string, Operator>> = {
  '==': '==',
  '=': '==',
  '!=': '!=',
  '<>': '!=',
  '<': '<',
  '<=': '<=',
  '>': '>',
  '>=': '>=',
  IN: 'IN',
  CONTAINS: 'CONTAINS',
  BEGINSWITH: 'BEGINSWITH',
};

const LITERALS: Readonly<Record<string, boolean | null>> = { TRUE: true, FALSE: false, NULL: null, NIL: null };

function tokenize(query: string): Token[] {
  const tokens: Token[] = [];
  const text = query.trimEnd();
  TOKEN.lastIndex = 0;
  while (TOKEN.lastIndex < text.length) {
    const start = TOKEN.lastIndex;
    const groups = TOKEN.exec(text)?.groups;
    if (!groups) throw new Error(`Query not understood at '${text.slice(start)}' in: ${query}`);
    const { symbol, modifier, argument, number, word } = groups;
    const quoted = groups.double ?? groups.single;
    if (argument !== undefined) tokens.push({ text: '', operand: { argument: Number(argument) } });
    else if (number !== undefined) tokens.push({ text: '', operand: { literal: Number(number) } });
    else if (quoted !== undefined) {
      tokens.push({ text: '', operand: { literal: quoted.replace(/\\(.)/g, '$1') } });
    } else tokens.push({ text: symbol ?? modifier ?? word ?? '' });
  }
  return tokens;
}

export function parseQuery(query: string): Condition {
  const tokens = tokenize(query);
  let position = 0;

  const fail = (): never => {
    throw new Error(`Query not understood: ${query}`);
  };
  const takes = (...texts: string[]): boolean => {
    const found = texts.includes(tokens[position]?.text.toUpperCase() ?? '');
    if (found) position++;
    return found;
  };

  const disjunction = (): Condition => {
    const any = [conjunction()];
    while (takes('||', 'OR')) any.push(conjunction());
    return any.length > 1 ? { any } : (any[0] ?? fail());
  };
  const conjunction = (): Condition => {
    const all = [term()];
    while (takes('&&', 'AND')) all.push(term());
    return all.length > 1 ? { all } : (all[0] ?? fail());
  };
  const term = (): Condition => {
    if (takes('NOT', '!')) return { not: term() };
    if (takes('TRUEPREDICATE')) return { always: true };
    if (takes('FALSEPREDICATE')) return { always: false };
    if (takes('(')) return bracketed();
    // A path through a list holds when any element does, said or not.
    takes('ANY');
    const left = operand();
    if ('path' in left && takes('(')) return { some: left.path, where: bracketed() };
    const operator = OPERATORS[tokens[position++]?.text.toUpperCase() ?? ''] ?? fail();
    const ignoreCase = takes('[C]');
    return { operator, ignoreCase, left, right: operand() };
  };
  const bracketed = (): Condition => {
    const inner = disjunction();
    return takes(')') ? inner : fail();
  };
  const operand = (): Operand => {
    const token = tokens[position++] ?? fail();
    if (token.operand) return token.operand;
    if (!/^[\w$@]/.test(token.text)) return fail();
    const literal = LITERALS[token.text.toUpperCase()];
    return literal === undefined ? { path: token.text.split('.') } : { literal };
  };

  const condition = disjunction();
  return position === tokens.length ? condition : fail();
}
