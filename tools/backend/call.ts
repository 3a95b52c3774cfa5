/** What a call handler gets and gives. */
import { isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { Challenges } from './challenges';
import type { OneTimeCodes } from './codes';
import { ApiFailure } from './http/failure';
import type { Records, Row } from './records';
import type { Seals } from './seals';
import type { Identity, Tokens } from './tokens';

export interface UploadedFile {
  name: string;
  type: string;
  content: Buffer;
}

/** The parts of the backend that handlers work with. */
export interface Peer {
  records: Records;
  tokens: Tokens;
  codes: OneTimeCodes;
  challenges: Challenges;
  /** In the links to persons' own pictures, and in the cookies of brands' sites. */
  links: Seals;
  sessions: Seals;
  versions: { latest: string; minimum: string };
  /** Sends a message to the person's phones, if they have one: see pushes.ts. */
  push: (personId: string, message: PlainObject) => boolean;
}

export class Call {
  constructor(
    /** The catalogue's name, such as "Persons.update" or "Sync.sync.card". */
    readonly name: string,
    /** Path, query and body fields together, as the app passed them in. */
    readonly fields: PlainObject,
    readonly files: readonly UploadedFile[],
    readonly installationId: string,
    readonly receivedAt: number,
    readonly identity: Identity | null,
    /** Countries that the person wants to hear of. */
    readonly regions: readonly unknown[] = [],
  ) {}

  /** The signed-in person; the call is refused without one. */
  requirePerson(): Identity {
    if (!this.identity) throw new ApiFailure(401, 'request_unauthorized');
    return this.identity;
  }

  text(name: string): string {
    const value = this.fields[name];
    return typeof value === 'string' ? value : '';
  }

  requiredText(name: string): string {
    const value = this.text(name);
    if (!value) throw new ApiFailure(422, 'request_validation_error', `"${name}" is required`, { field: name });
    return value;
  }

  record(name: string): PlainObject {
    const value = this.fields[name];
    return isObject(value) ? value : {};
  }

  records(name: string): PlainObject[] {
    return objectsIn(this.fields[name]);
  }
}

/** Rows sent one a line, with a closing line that says how far they reach. */
export class RowStream {
  constructor(
    readonly rows: readonly Row[],
    readonly trailer: { syncUntil: number; partial: boolean },
  ) {}
}

export type Handler = (call: Call, peer: Peer) => unknown;
export type Handlers = Readonly<Record<string, Handler>>;
