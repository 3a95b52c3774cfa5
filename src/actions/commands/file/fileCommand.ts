/** "file": shares, downloads and writes files. All of them lie in the folder for downloads, by their names alone. */
import { messageOr } from '@/core/errors/caught';
import { isFileName } from '@/core/files/fileNames';
import { readAddress } from '@/platform/address';
import { downloadFile, isDownload, shareFile, writeFile } from '@/remote/transfer/fileOperations';
import { BaseActionCommand } from '../../command/baseCommand';
import { type CommandData, textIn } from '../../command/data';
import { done, type FailureTraits, failed } from '../../command/results';
import { type CommandHandler, verb } from '../../command/verb';
import type { CommandResult } from '../../types';
import { ActionObject, FileAction } from '../../vocabulary';

const INVALID = {
  share: 'Invalid file share data: fileName and (contents or url) required',
  download: 'Invalid file download data: valid HTTP/HTTPS url required',
  write: 'Invalid file write data: fileName and contents required',
} as const;

const THROWN: FailureTraits = { category: 'system', severity: 'high' };
const MAY_SUCCEED_LATER: FailureTraits = { category: 'system', severity: 'medium', retryable: true };

const invalid = (message: string, action: string): CommandResult =>
  failed('VALIDATION_ERROR', message, { action }, { category: 'validation', severity: 'high' });

/** Other apps get what the address names, and every private file of the app has one. */
function isShareable(url: string): boolean {
  if (/^(?:https?|data):/i.test(url)) return true;
  try {
    return isDownload(decodeURIComponent(url.replace(/^file:\/\//i, '')));
  } catch {
    return false;
  }
}

/** What the action names to write, or to read from. */
function readTarget(data: CommandData) {
  const encoding = textIn(data, 'encoding') === 'base64' ? 'base64' : 'utf8';
  return { fileName: textIn(data, 'fileName'), path: textIn(data, 'path'), encoding } as const;
}

const isTargetAllowed = ({ fileName, path }: { fileName?: string; path?: string }): boolean =>
  (!fileName || isFileName(fileName)) && (!path || isDownload(path));

export class FileActionCommand extends BaseActionCommand {
  readonly object = ActionObject.FILE;
  protected override readonly verbTable = () => import('./fileVerbs');

  private readonly share: CommandHandler = async (data) => {
    const target = readTarget(data);
    const contents = textIn(data, 'contents');
    const url = textIn(data, 'url');
    const isComplete = target.fileName !== undefined && (contents ?? url) !== undefined;
    if (!isComplete) return invalid(INVALID.share, FileAction.SHARE);
    if (!isTargetAllowed(target) || (url && !isShareable(url))) return this.refuseTarget(FileAction.SHARE);
    try {
      const shared = await shareFile({ ...target, contents, url });
      return done(shared.success ? { method: shared.method, dismissed: false } : { dismissed: true });
    } catch (cause) {
      const { fileName } = target;
      return failed('SHARE_ERROR', messageOr(cause, 'Share operation failed'), { fileName }, THROWN);
    }
  };

  private readonly download: CommandHandler = async (_written, { reach }) => {
    const { to: url, data } = reach((given) => readAddress(textIn(given, 'url') ?? ''));
    const path = textIn(data, 'path');
    if (!url || !/^https?:/.test(url)) return invalid(INVALID.download, FileAction.DOWNLOAD);
    if (!isTargetAllowed({ path })) return this.refuseTarget(FileAction.DOWNLOAD);
    const { success, path: target, progress, error } = await downloadFile({ url, path });
    const answer = { path: target, progress };
    if (success) return done(answer);
    return failed('DOWNLOAD_FAILED', error || 'Download operation failed', answer, MAY_SUCCEED_LATER);
  };

  private readonly write: CommandHandler = async (data) => {
    const target = readTarget(data);
    const contents = textIn(data, 'contents');
    if (target.fileName === undefined || contents === undefined) return invalid(INVALID.write, FileAction.WRITE);
    if (!isTargetAllowed(target)) return this.refuseTarget(FileAction.WRITE);
    const { success, path, error } = await writeFile({ ...target, contents });
    if (success) return done({ path });
    return failed('WRITE_FAILED', error || 'Write operation failed', { path }, MAY_SUCCEED_LATER);
  };

  readonly handlers = {
    [FileAction.SHARE]: verb(this.share),
    [FileAction.DOWNLOAD]: verb(this.download),
    [FileAction.WRITE]: verb(this.write),
  };

  private refuseTarget(action: string): CommandResult {
    return invalid('Files must lie in the folder for downloads', action);
  }
}
