/**
 * Where the files of applets lie in the app's cache:
 *
 *     programs/<program>/applets/<applet>/html/<language>/<version>-<page>
 *     programs/<program>/applets/<applet>/resources/<language>/<file>
 *     programs/<program>/shared/<path>
 *
 * Pages name their files by the paths within their program's folder, so those stay as they are. Keys and addresses come
 * from outside: one that would lead out of its folder has no path, and no brand's leads to the files of another.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { fileNameOf, isFileName } from '@/core/files/fileNames';
import { decodeEscapes } from '@/core/util/url';
import { files } from '@/platform/files';
import type { AppletEnvelope, AppletResource } from '../appletEnvelope';

const VERSION_LENGTH = 8;
const TAG_LENGTH = 32;

export const digest = (text: string): string => bytesToHex(sha256(utf8ToBytes(text)));

export const getAppletStorageRoot = (): string => files.cachesPath.replace(/\/$/, '') || '/tmp';

export const getProgramsRoot = (): string => `${getAppletStorageRoot()}/programs`;

function folderIn(parent: string, appletKey: string): string | null {
  const [program = '', name = '', ...others] = appletKey.split('/');
  if (![program, name].every(isFileName) || others.length > 0) return null;
  return `${getProgramsRoot()}/${program}/${parent}/${name}`;
}

/** The one that a file lies in. */
export const getProgramFolder = (path: string): string | undefined => /^.*\/programs\/[^/]+/.exec(path)?.[0];

export const getAppletFolder = (appletKey: string): string | null => folderIn('applets', appletKey);
/** A new version gathers here while the old one serves. */
export const getUpdatesFolder = (appletKey: string): string | null => folderIn('applet-updates', appletKey);

export function resolveAppletVersion({ version, body }: AppletEnvelope): string {
  const page = body.html ?? body.uri ?? '';
  const inAddress = /[?&]v=([^&]+)/.exec(page)?.[1];
  return version ?? body.version ?? (inAddress ? decodeEscapes(inAddress) : digest(page).slice(0, VERSION_LENGTH));
}

const toTag = (version: string): string => version.replace(/[^\w.-]/g, '_').slice(0, TAG_LENGTH);

export const getPageFolder = (folder: string, language: string): string => `${folder}/html/${language}`;

/** Null for an applet without a page of its own on the phone. */
export function getAppletHtmlPath(
  envelope: AppletEnvelope,
  language: string,
  folder = getAppletFolder(envelope.key),
): string | null {
  const { html } = envelope.body;
  if (!html || !folder) return null;
  const name = `${toTag(resolveAppletVersion(envelope))}-${fileNameOf(html) || 'index.html'}`;
  return isFileName(name) ? `${getPageFolder(folder, language)}/${name}` : null;
}

/** Which address a shared file came from: under another one the same path holds another file. */
export const originKey = (path: string): string => `applet-shared:${digest(path)}`;

const SHARED = /\/shared\/([^?#]+)/;

export function getResourcePath(
  { uri, shared }: AppletResource,
  language: string,
  appletFolder: string | null,
): string | null {
  const name = fileNameOf(uri);
  if (!shared) return appletFolder && isFileName(name) ? `${appletFolder}/resources/${language}/${name}` : null;
  const path = SHARED.exec(uri)?.[1] ?? name;
  const folder = getProgramFolder(appletFolder ?? '');
  return folder && path.split('/').every(isFileName) ? `${folder}/shared/${path}` : null;
}

/** Two applets with the same one consist of the same files. Null when there is no page at all. */
export function fingerprintOf(envelope: AppletEnvelope): string | null {
  const { html, uri, resources } = envelope.body;
  const page = html ?? uri;
  if (!page) return null;
  const addresses = resources.map((resource) => resource.uri).sort();
  return [html ? 'html' : 'uri', page, digest(addresses.join(',')), resolveAppletVersion(envelope)].join('\n');
}
