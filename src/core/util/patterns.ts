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
/** For a search among all characters. */
const FAR_STEPS = 1000;

interface Place {
  /** The part of the expression that says which characters it takes. */
  readonly takes: string;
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

const ANY = '[^]';
const TOKEN =
  /\(\?(?:[:=!]|<[=!]|<\w+>)|\\(?:[pPu]\{[^}]*\}|u[\da-f]{4}|x[\da-f]{2}|c[a-z]|\d+|.)|\[(?:\\.|[^\]\\])*\]|[^*+?]/;
const TIMES = /(?:([*+?])|\{(\d+)(,?)(\d*)\})\??/y;
const CAPTURES = /^\((?:\?<\w|$)/;
const LOOKS_AROUND = /^\(\?<?[=!]$/;
const IS_CONDITION = /^(?:[$^]|\\b)$/i;
/** Also old ways to write a character by its number, for which no group is found. */
const SAME_AGAIN = /^\\(?:k|[1-9]|0\d)/;
/** Half a character with the flag "u", and several without it: neither can be weighed as one. */
const HALF = /^\\ud[89ab]/i;
const SEVERAL = /^\\(?:[pu]\{|c$)/i;

/** Takes more than plain letters, digits and signs. */
const GOES_FAR = /^\.|^\[\^|[^ -~]|\\[^dw\W]/;
/** May take what is written in two halves, such as emojis. */
const GOES_FARTHEST = /^\.|^\[\^|\\(?:[DPSWp]|u\{|u[dD][89a-fA-F])|[\ud800-\udfff]/;

const textUpTo = (end: number): string => Array.from({ length: end }, (_, code) => String.fromCharCode(code)).join('');
const PLAIN = textUpTo(0x80);
let everything = '';

const optional =
  (make: Part): Part =>
  () => ({ ...make(), canBeEmpty: true });

class Net {
  private at = 0;
  private steps = 0;
  private readonly source: string;
  private readonly token: RegExp;
  /** Whether what has been read to its end can still turn out not to fit. */
  private hasConditions = false;
  private readonly ends: ReadonlySet<Place>;
  private readonly start: Place;
  /** By what stands for them further on. */
  private readonly groups = new Map<string, Part>();
  private groupCount = 0;
  private readonly reached = new Map<Place, ReadonlySet<Place>>();
  private readonly weights = new Map<Place, number>();
  private readonly shared = new Map<string, boolean>();

  constructor(private readonly pattern: RegExp) {
    this.source = pattern.source;
    this.token = new RegExp(TOKEN, pattern.unicode ? 'iuy' : 'iy');
    const { branches, part } = this.readBranches();
    const { first, last } = part();
    this.ends = new Set(this.hasConditions ? [] : last);
    this.start = { takes: ANY, next: [...first] };
    // The engine begins anew at each character.
    if (!this.source.startsWith('^') || branches > 1 || pattern.multiline) this.start.next.push(this.start);
  }

  /** Beyond a place where it could end, a text fits in any case: what came before is not tried again. */
  weigh(): number {
    return Math.max(...[this.start, ...this.ends].map((place) => this.weightFrom(place)));
  }

  // --- reading

  private take(pattern: RegExp): readonly string[] | null {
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
      const [token = ''] = this.take(this.token) ?? [];
      const part = this.readTimes(this.readPart(token));
      // Its group may have had no turn: then it is empty in each round.
      parts.push(SAME_AGAIN.test(token) ? optional(part) : part);
    }
    return () => this.joinAll(parts);
  }

  private readTimes(part: Part): Part {
    const [, sign, least, comma, most] = this.take(TIMES) ?? [];
    if (sign) return () => this.repeat(part, sign === '+' ? 1 : 0, sign === '?' ? 1 : Infinity);
    if (!least) return part;
    return () => this.repeat(part, Number(least), comma ? Number(most || Infinity) : Number(least));
  }

  private readPart(token: string): Part {
    const isAround = LOOKS_AROUND.test(token);
    // Before the first "^" there is nothing that would be tried anew.
    if (isAround || (IS_CONDITION.test(token) && this.at > 1)) this.hasConditions = true;
    if (IS_CONDITION.test(token)) return () => EMPTY;
    if (token.startsWith('(')) {
      const isKept = CAPTURES.test(token);
      if (isKept) this.groupCount += 1;
      const name = `\\${this.groupCount}`;
      const { part } = this.readBranches();
      this.at += 1;
      if (isKept) this.groups.set(name, part);
      return isAround ? () => ({ ...part(), last: [], canBeEmpty: true }) : part;
    }
    const group = this.groups.get(token);
    if (group) return group;
    if (!token || SAME_AGAIN.test(token) || (this.pattern.unicode ? HALF : SEVERAL).test(token)) {
      throw new SyntaxError('Nothing that can be weighed');
    }
    return () => {
      const place = { takes: token, next: [] };
      this.step();
      return { first: [place], last: [place], canBeEmpty: false };
    };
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
    if (most - least > DRAWN_OUT) return this.joinAll([...rounds.slice(1), least ? loop : optional(loop)]);
    const more = Array.from({ length: most - least }).reduce<Part>(
      (rest) => optional(() => this.joinAll([part, rest])),
      () => EMPTY,
    );
    return this.joinAll([...rounds, more]);
  }

  // --- weighing

  private shares({ takes: one }: Place, { takes: other }: Place): boolean {
    if (one === other) return true;
    const name = `${one} ${other}`;
    const isShared = this.shared.get(name) ?? this.findShared(one, other);
    this.shared.set(name, isShared);
    return isShared;
  }

  /** Asks the engine itself, which alone knows what a class holds. */
  private findShared(one: string, other: string): boolean {
    const { unicode, ignoreCase, flags } = this.pattern;
    if (unicode && GOES_FARTHEST.test(one) && GOES_FARTHEST.test(other)) return true;
    // Together these flags let "s" and "k" stand for two letters far away.
    const isFar = (unicode && ignoreCase) || (GOES_FAR.test(one) && GOES_FAR.test(other));
    this.step(isFar ? FAR_STEPS : 1);
    if (isFar) everything ||= textUpTo(0x10000);
    return new RegExp(`(?=${one})(?:${other})`, flags.replace(/[gy]/g, '')).test(isFar ? everything : PLAIN);
  }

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
      const isOpen = beyond.some((exit) => within.some((other) => this.shares(exit, other)));
      const ways = beyond.map((exit) => beyond.filter((other) => this.shares(exit, other)).length);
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
      return ones.flatMap((one) =>
        others.filter((other) => this.shares(one, other)).map((other) => [one, other] as const),
      );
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
    // With the flag "v" a class can hold whole words.
    return flags.includes('v') || (!isPlain(source) && new Net(new RegExp(source, flags)).weigh() > MOST);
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
  if (canRunAway(pattern.source, pattern.flags)) throw new Error('This expression could run for ever');
  return pattern;
}
