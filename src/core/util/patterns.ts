/**
 * Regular expressions that come as text, in a brand's program, a form or a condition. The phones' engine tries one way
 * after the other, so a few signs such as "^(\d+)+$" can stop the app for hours over a text that doesn't fit. Here the
 * ways are weighed before the first run, and an expression that could have too many is not to be used.
 *
 * For that it becomes a net of places, each of which takes one character. Ways multiply where one character leads to
 * several places: once, or with each round of a loop that can be left there. Where they meet again in the same loop,
 * nothing bounds them.
 */

/** Ways as powers of two: of a loop that can be left anywhere in the longest code, and what a phone tries in no time. */
const LOOP = 12;
const MOST = 26;
/** How often something is drawn out before it counts as a loop. */
const DRAWN_OUT = 6;
/** Expressions of brands take some hundred; beyond that it would take its time to weigh them. */
const MOST_STEPS = 100_000;

interface Place {
  /** A bit for each character that is tried. */
  readonly takes: bigint;
  /** What can be reached in two ways stands here twice. */
  readonly next: Place[];
}

interface Piece {
  readonly first: readonly Place[];
  readonly last: readonly Place[];
  readonly canBeEmpty: boolean;
}

/** Makes its places anew each time, for what is drawn out. */
type Part = () => Piece;

const EMPTY: Piece = { first: [], last: [], canBeEmpty: true };

const codesFrom = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);
const PLAIN = codesFrom(0, 127);
/** White space of all kinds, two letters that pass for "s" and "k" where capitals don't matter, and two usual ones. */
const SPACES = [0xa0, 0x1680, ...codesFrom(0x2000, 0x200a), 0x2028, 0x2029, 0x202f, 0x205f, 0x3000, 0xfeff];
const COMMON = [...PLAIN, ...SPACES, 0x17f, 0x212a, 0xe9, 0x4e2d];
const LAST_CODE = 0x10ffff;

/** What an expression names, as whole characters and as the halves of those that are written in two. */
function codesIn(source: string): number[] {
  const escaped = [...source.matchAll(ESCAPED)].map(([, code = '']) => Number.parseInt(code, 16));
  const written = [...source, ...source.split('')].map((character) => character.codePointAt(0) ?? 0);
  return [...escaped, ...written].filter((code) => code <= LAST_CODE);
}

const TOKEN =
  /\(\?(?:[:=!]|<[=!]|<\w+>)|\\(?:[pPu]\{[^}]*\}|u[\da-f]{4}|x[\da-f]{2}|k<\w+>|c[a-z]|[1-9]|.)|\[(?:\\.|[^\]\\])*\]|./isy;
const TIMES = /(?:([*+?])|\{(\d+)(,?)(\d*)\})\??/y;
const ESCAPED = /\\(?:u\{?|x)([\da-f]{2,6})/gi;
const LOOKS_AROUND = /^\(\?<?[=!]$/;
const NAMES_PROPERTY = /\\p\{/i;
const SAME_AGAIN = /^\\(?:k<|[1-9])/;

const shares = (one: Place, other: Place): boolean => (one.takes & other.takes) !== 0n;

class Net {
  private at = 0;
  private steps = 0;
  /** Where two classes share any, they share one of these: what is named, and what lies beside that. */
  private readonly characters: readonly string[];
  private readonly named: ReadonlySet<string>;
  /** Whether what has been read to its end can still turn out not to fit. */
  private hasConditions = false;
  private readonly ends: ReadonlySet<Place>;
  private readonly start: Place;
  private readonly reached = new Map<Place, ReadonlySet<Place>>();
  private readonly weights = new Map<Place, number>();
  private readonly taken = new Map<string, bigint>();

  constructor(
    private readonly source: string,
    private readonly flags: string,
  ) {
    const codes = [...COMMON, ...codesIn(source)];
    const beside = codes.flatMap((code) => [code - 1, code + 1]).filter((code) => code >= 0 && code <= LAST_CODE);
    this.named = new Set(codes.map((code) => String.fromCodePoint(code)));
    this.characters = [...new Set([...this.named, ...beside.map((code) => String.fromCodePoint(code))])];
    const { branches, part } = this.readBranches();
    const { first, last } = part();
    this.ends = new Set(this.hasConditions ? [] : last);
    this.start = { takes: -1n, next: [...first] };
    // The engine begins anew at each character.
    if (!source.startsWith('^') || branches > 1) this.start.next.push(this.start);
  }

  /** Beyond a place where it could end, a text fits in any case: what came before is not tried again. */
  weigh(): number {
    return Math.max(...[this.start, ...this.ends].map((place) => this.weightFrom(place)));
  }

  // --- reading

  private take(pattern: RegExp): RegExpExecArray | null {
    this.step();
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.source);
    this.at += found?.[0].length ?? 0;
    return found;
  }

  private readBranches(): { readonly branches: number; readonly part: Part } {
    const parts = [this.readSequence()];
    while (this.source[this.at] === '|') {
      this.at += 1;
      parts.push(this.readSequence());
    }
    const part = (): Piece => {
      const pieces = parts.map((make) => make());
      return {
        first: pieces.flatMap(({ first }) => first),
        last: pieces.flatMap(({ last }) => last),
        canBeEmpty: pieces.some(({ canBeEmpty }) => canBeEmpty),
      };
    };
    return { branches: parts.length, part };
  }

  private readSequence(): Part {
    const parts: Part[] = [];
    while (this.at < this.source.length && !'|)'.includes(this.source.charAt(this.at))) {
      const part = this.readOne();
      const [, sign, least, comma, most] = this.take(TIMES) ?? [];
      if (sign) parts.push(() => this.repeat(part, sign === '+' ? 1 : 0, sign === '?' ? 1 : Infinity));
      else if (!least) parts.push(part);
      else parts.push(() => this.repeat(part, Number(least), comma ? Number(most || Infinity) : Number(least)));
    }
    return () => this.joinAll(parts);
  }

  private readOne(): Part {
    const [token = ''] = this.take(TOKEN) ?? [];
    const isAround = LOOKS_AROUND.test(token);
    if (/^(?:\$|\\b)$/i.test(token) || isAround) this.hasConditions = true;
    if (/^(?:[$^]|\\b)$/i.test(token)) return () => EMPTY;
    if (token.startsWith('(')) {
      const { part } = this.readBranches();
      this.at += 1;
      return isAround ? () => ({ ...part(), last: [], canBeEmpty: true }) : part;
    }
    const takes = SAME_AGAIN.test(token) ? -1n : this.charactersOf(token);
    return () => {
      const place = { takes, next: [] };
      this.step();
      return { first: [place], last: [place], canBeEmpty: false };
    };
  }

  private charactersOf(token: string): bigint {
    const known = this.taken.get(token);
    if (known) return known;
    this.step(this.characters.length);
    const pattern = new RegExp(`^(?:${token})$`, this.flags.replace(/[gy]/g, ''));
    // Nobody knows here which letters have a property: it may be any that isn't named.
    const canTake = (character: string): boolean =>
      pattern.test(character) || (NAMES_PROPERTY.test(token) && !this.named.has(character));
    const bits = this.characters.map((character, index) => (canTake(character) ? 1n << BigInt(index) : 0n));
    const takes = bits.reduce((all, bit) => all | bit, 0n);
    // Those that take none of them could all take the same other one.
    const found = takes || 1n << BigInt(this.characters.length);
    this.taken.set(token, found);
    return found;
  }

  // --- putting together

  /** Whoever writes an expression to keep this busy gets it refused. */
  private step(count = 1): void {
    this.steps += count;
    if (this.steps > MOST_STEPS) throw new RangeError('Too tangled');
  }

  private link(from: readonly Place[], to: readonly Place[]): void {
    this.step(from.length * to.length);
    for (const { next } of from) next.push(...to);
  }

  private joinAll(parts: readonly Part[]): Piece {
    return parts.reduce<Piece>((one, make) => {
      const other = make();
      this.link(one.last, other.first);
      return {
        first: one.canBeEmpty ? [...one.first, ...other.first] : one.first,
        last: other.canBeEmpty ? [...one.last, ...other.last] : other.last,
        canBeEmpty: one.canBeEmpty && other.canBeEmpty,
      };
    }, EMPTY);
  }

  private repeat(part: Part, least: number, most: number): Piece {
    if (most === 0) return EMPTY;
    const loop: Part = () => {
      const piece = part();
      this.link(piece.last, piece.first);
      return piece;
    };
    const { first, canBeEmpty } = part();
    if (least > DRAWN_OUT && (first.length !== 1 || canBeEmpty || first[0]?.next.length)) {
      const piece = loop();
      // Each of the rounds can be the one that is empty.
      if (canBeEmpty) this.link(piece.last, piece.first);
      return piece;
    }
    const rounds = Array.from({ length: Math.min(least, DRAWN_OUT) }, () => part);
    const optional =
      (make: Part): Part =>
      () => ({ ...make(), canBeEmpty: true });
    if (most - least > DRAWN_OUT) return this.joinAll([...rounds.slice(1), least ? loop : optional(loop)]);
    const more = Array.from({ length: most - least }).reduce<Part>(
      (rest) => optional(() => this.joinAll([part, rest])),
      () => EMPTY,
    );
    return this.joinAll([...rounds, more]);
  }

  // --- weighing

  private nextOf(place: Place): readonly Place[] {
    this.step(place.next.length);
    return place.next.filter((next) => !this.ends.has(next));
  }

  private reachOf(place: Place): ReadonlySet<Place> {
    const known = this.reached.get(place);
    if (known) return known;
    const reach = new Set<Place>();
    const open = [place];
    for (let from = open.pop(); from; from = open.pop()) {
      for (const next of this.nextOf(from)) if (!reach.has(next)) open.push(next);
      for (const next of this.nextOf(from)) reach.add(next);
    }
    this.reached.set(place, reach);
    return reach;
  }

  private weightFrom(place: Place): number {
    const known = this.weights.get(place);
    if (known !== undefined) return known;
    const loop = [...this.reachOf(place)].filter((other) => this.reachOf(other).has(place));
    const isWithin = (other: Place): boolean => loop.includes(other);
    if (loop.some((one) => this.meetsAgain(this.nextOf(one).filter(isWithin), loop))) return Infinity;
    const exits = (loop.length > 0 ? loop : [place]).map((one) => {
      const next = this.nextOf(one);
      const [within, beyond] = [next.filter(isWithin), next.filter((other) => !isWithin(other))];
      const isOpen = beyond.some((exit) => within.some((other) => shares(exit, other)));
      const ways = beyond.map((exit) => beyond.filter((other) => shares(exit, other)).length);
      this.step(beyond.length * next.length);
      return { beyond, own: (isOpen ? LOOP : 0) + Math.log2(Math.max(1, ...ways)) };
    });
    const further = new Set(exits.flatMap(({ beyond }) => beyond));
    const weight =
      Math.max(...exits.map(({ own }) => own)) + Math.max(0, ...[...further].map((exit) => this.weightFrom(exit)));
    for (const one of [place, ...loop]) this.weights.set(one, weight);
    return weight;
  }

  /** Whether the same text can lead on two ways from here to the same place of the loop. */
  private meetsAgain(next: readonly Place[], loop: readonly Place[]): boolean {
    const pairsOf = (ones: readonly Place[], others: readonly Place[]) => {
      this.step(ones.length * others.length);
      return ones.flatMap((one) => others.filter((other) => shares(one, other)).map((other) => [one, other] as const));
    };
    const nextWithin = (place: Place) => this.nextOf(place).filter((further) => loop.includes(further));
    const seen = new Set<string>();
    const open = next.flatMap((one, index) => pairsOf([one], next.slice(index + 1)));
    for (let pair = open.pop(); pair; pair = open.pop()) {
      const [one, other] = pair;
      if (one === other) return true;
      const name = `${loop.indexOf(one)} ${loop.indexOf(other)}`;
      if (!seen.has(name)) open.push(...pairsOf(nextWithin(one), nextWithin(other)));
      seen.add(name);
    }
    return false;
  }
}

/** Without groups no loop stands in another one. Most expressions for card numbers are no more than this. */
const isPlain = (source: string): boolean => !source.includes('(') && (source.match(/[*+?]|,\d*\}/g) ?? []).length <= 1;

function judge(source: string, flags: string): boolean {
  try {
    return !isPlain(source) && new Net(source, flags).weigh() > MOST;
  } catch {
    return true;
  }
}

const verdicts = new Map<string, boolean>();

/** True also for what is too tangled to be weighed. */
export function canRunAway(source: string, flags = ''): boolean {
  const name = `${flags}/${source}`;
  const verdict = verdicts.get(name) ?? judge(source, flags);
  verdicts.set(name, verdict);
  return verdict;
}

/** Always a new object: one with the global flag keeps the place of its last match. Throws for what is not to be used. */
export function readPattern(source: string, flags?: string): RegExp {
  const pattern = new RegExp(source, flags);
  if (canRunAway(source, flags)) throw new Error('This expression could run for ever');
  return pattern;
}
