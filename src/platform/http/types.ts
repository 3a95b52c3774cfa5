import type { Address } from '../address';

export interface HttpFilePart {
  uri: string;
  name: string;
  type: string;
}

/** Sent as multipart/form-data; the platform adds the boundary. */
export interface HttpForm {
  fields: ReadonlyArray<readonly [name: string, value: string | HttpFilePart]>;
}

/** A form as the body of a remote call: a type of its own, since a record may have a member `fields`, too. */
export class MultipartForm implements HttpForm {
  constructor(readonly fields: HttpForm['fields']) {}
}

export interface HttpRequest {
  method: string;
  url: Address;
  headers?: Record<string, string>;
  /** A text under the header `Content-Encoding: gzip` is compressed on its way, a form goes out as multipart. */
  body?: string | HttpForm;
  timeout?: number;
  signal?: AbortSignal;
  /** For this server alone, as whatever has a body is: where it leads elsewhere, its reply says so, and nobody follows. */
  isPersonal?: boolean;
}

export interface HttpReply {
  status: number;
  statusText: string;
  /** Names in lower case. */
  headers: Record<string, string>;
  text: string;
}

/** Why no reply came. Any reply, whatever its status, is a result and not a failure. */
export type HttpFailureKind = 'offline' | 'timeout' | 'aborted' | 'unreachable';

export class HttpFailure extends Error {
  override readonly name = 'HttpFailure';
  constructor(
    readonly kind: HttpFailureKind,
    message: string,
    override readonly cause?: unknown,
  ) {
    super(message);
  }
}

/** One request, one reply. Never answers from a cache: the Date header of each reply sets the app's clock. */
export type SendHttp = (request: HttpRequest) => Promise<HttpReply>;
