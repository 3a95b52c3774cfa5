/** Sends files of the device, pictures unless told otherwise, as multipart forms. */

import { extractFilenameFromUrl, getMimeTypeFromExtension } from '@/core/files/fileTypes';
import { getValue } from '@/core/util/objects';
import { isRemoteUrl } from '@/core/util/url';
import { addressOf } from '@/platform/address';
import { clock } from '@/platform/clock';
import { files } from '@/platform/files';
import { sendHttp } from '@/platform/http';
import { MultipartForm } from '@/platform/http/types';
import { NetworkMonitor } from '../network/networkMonitor';
import { callRaw } from '../service';
import { UPLOAD_IMAGE_TYPES } from './fileTypes';
import { newTransfer, type TransferItem, type TransferPriority, TransferQueue } from './queue';

const MIB = 1024 * 1024;

const DEFAULTS = {
  maxConcurrency: 2,
  /** Attempts in all. */
  maxRetries: 3,
  defaultTimeout: 60_000,
  /** Goes on by itself when the network returns. */
  enableNetworkRecovery: true,
  retryDelayMs: 2000,
  maxFileSize: 10 * MIB,
  allowedMimeTypes: UPLOAD_IMAGE_TYPES,
};
const QUEUE_SIZE_LIMIT = 500;

type UploadConfig = typeof DEFAULTS;

interface UploadOptions {
  priority?: TransferPriority;
  /** POST without it. */
  uploadMethod?: string;
  headers?: Record<string, string>;
  /** Further fields of the form. */
  formData?: Readonly<Record<string, unknown>>;
  /** Milliseconds. */
  timeout?: number;
}

interface Destination extends UploadOptions {
  destinationUrl: string;
}

type UploadItem = TransferItem &
  Omit<Destination, 'priority'> & {
    /** As it was asked for, whatever becomes of it. */
    readonly metadata: Omit<Destination, 'priority'> & { readonly localPath: string };
  };

/** The result that comes with the event of the completed transfer. */
export interface UploadResult {
  success: true;
  uploadedUrl: unknown;
  responseData: unknown;
  /** Milliseconds. */
  uploadTime: number;
}

const typeOf = (path: string): string => getMimeTypeFromExtension(path.slice(path.lastIndexOf('.') + 1));

const toFileUrl = (path: string): string => (path.startsWith('file://') ? path : `file://${path}`);

const inMib = (bytes: number): string => `${(bytes / MIB).toFixed(2)}MB`;

export class UploadQueue extends TransferQueue<UploadItem, Destination> {
  private readonly uploads: UploadConfig;

  constructor(config: Partial<UploadConfig> = {}) {
    const uploads = { ...DEFAULTS, ...config };
    const { maxConcurrency, maxRetries, retryDelayMs: retryDelay, enableNetworkRecovery: enableNetworkAware } = uploads;
    super(
      { maxConcurrency, maxRetries, retryDelay, enableNetworkAware, queueSizeLimit: QUEUE_SIZE_LIMIT },
      NetworkMonitor,
    );
    this.uploads = uploads;
  }

  /** It follows the network no more, so the next session gets a queue of its own. */
  override dispose(): void {
    super.dispose();
    if (queue === this) queue = null;
  }

  /** Answers the transfer's id once the file is found fit. The rest is told by the transfer events. */
  async upload(localPath: string, destinationUrl: string, options: UploadOptions = {}): Promise<string> {
    await this.validateFile(localPath);
    return this.add(localPath, { ...options, destinationUrl });
  }

  protected override createTransferItem(id: string, url: string, { priority, ...upload }: Destination): UploadItem {
    const metadata = { ...upload, localPath: url };
    return { ...upload, metadata, ...newTransfer(id, url, this.uploads.maxRetries, priority) };
  }

  protected override validateTransferItem({ url, destinationUrl }: UploadItem): boolean {
    return Boolean(url && destinationUrl);
  }

  protected override async executeTransfer(item: UploadItem): Promise<UploadResult> {
    const began = clock.monotonic();
    const responseData = await this.send(item);
    return {
      success: true,
      uploadedUrl: getValue(responseData, 'url') ?? getValue(responseData, 'location'),
      responseData,
      uploadTime: clock.monotonic() - began,
    };
  }

  /** An address without a host is the product's own, and wants its sign-in. */
  private async send({ url, destinationUrl, ...item }: UploadItem): Promise<unknown> {
    const { uploadMethod: method = 'POST', headers, formData = {}, timeout = this.uploads.defaultTimeout } = item;
    const body = new MultipartForm([
      ['file', { uri: toFileUrl(url), name: extractFilenameFromUrl(url), type: typeOf(url) }],
      ...Object.entries(formData).map(([name, value]) => [name, String(value)] as const),
    ]);
    if (!isRemoteUrl(destinationUrl)) {
      return callRaw({ method, uri: destinationUrl, body, formData: true, timeout }, { headers, retry: false });
    }
    const reply = await sendHttp({ method, url: addressOf(destinationUrl), headers, body, timeout });
    if (reply.status < 200 || reply.status > 299) throw new Error(`HTTP ${reply.status}: ${reply.statusText}`);
    return JSON.parse(reply.text);
  }

  private async validateFile(path: string): Promise<void> {
    const { maxFileSize, allowedMimeTypes } = this.uploads;
    if (!path) throw new Error('Invalid file path');
    if (!(await files.exists(path))) throw new Error(`File does not exist: ${path}`);
    const size = await files.size(path);
    if (size > maxFileSize) throw new Error(`File too large: ${inMib(size)} (max: ${inMib(maxFileSize)})`);
    const type = typeOf(path);
    if (!allowedMimeTypes.includes(type)) throw new Error(`Unsupported file type: ${type}`);
  }
}

let queue: UploadQueue | null = null;

export function getUploadQueue(): UploadQueue {
  queue ??= new UploadQueue();
  return queue;
}
