import type { Address } from '../address';

interface DownloadRequest {
  url: Address;
  /** Absolute path of the target; its folder must exist. */
  path: string;
  /** Lets the system go on with the transfer while the app is in the background. */
  background?: boolean;
  discretionary?: boolean;
}

interface DownloadOutcome {
  statusCode: number;
  bytesWritten: number;
}

export interface FileFacts {
  readonly isFolder: boolean;
  /** In bytes; of a folder with all that it holds. */
  readonly size: number;
  /** A browser doesn't keep it. */
  readonly modifiedAt?: Date;
}

/**
 * Files of the app's own folders. Paths are absolute and begin with one of the folders here. The address
 * of a file, as the phone's libraries and `toUri` give it, is taken for its path as it is.
 */
export interface Files {
  readonly documentsPath: string;
  readonly cachesPath: string;
  readonly temporaryPath: string;
  exists(path: string): Promise<boolean>;
  size(path: string): Promise<number>;
  /** Null for an absent path. */
  inspect(path: string): Promise<FileFacts | null>;
  makeFolder(path: string): Promise<void>;
  list(path: string): Promise<string[]>;
  read(path: string, encoding: 'utf8' | 'base64'): Promise<string>;
  write(path: string, content: string, encoding: 'utf8' | 'base64'): Promise<void>;
  /** Replaces a file already at the target. */
  move(from: string, to: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  /** A folder goes with its content; an absent path is fine. */
  delete(path: string): Promise<void>;
  download(request: DownloadRequest): Promise<DownloadOutcome>;
  /** An address that an image or a page can load. */
  toUri(path: string): string;
}
