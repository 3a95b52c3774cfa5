/** What is known of an applet before any of its files is here: the part of a widget that names its page. */
import { getField, getText } from '@/core/util/objects';
import { appletKeyIn } from '@/remote/sync/models/applets';

export interface AppletResource {
  readonly uri: string;
  /** Used by several applets of the program, and kept once for all of them. */
  readonly shared: boolean;
}

export interface AppletEnvelope {
  /** With the program's id before it. */
  readonly key: string;
  readonly version?: string;
  readonly body: {
    readonly version?: string;
    /** A page that is kept on the phone. */
    readonly html?: string;
    /** A page that lives on the brand's site. */
    readonly uri?: string;
    readonly resources: readonly AppletResource[];
  };
}

const givenText = (source: unknown, path: string): string | undefined => getText(source, path) || undefined;

/** Lists of stored records are no plain lists. */
const listOf = (value: unknown): unknown[] =>
  typeof value === 'object' && value !== null && Symbol.iterator in value ? [...(value as Iterable<unknown>)] : [];

/** Takes a stored applet as well as one that a synchronisation or a page brings. */
export function appletEnvelopeFromDefinition(definition: unknown): AppletEnvelope | null {
  const key = givenText(definition, 'key');
  const body = getPart(definition, 'body');
  if (!key || !body) return null;
  const resources = listOf(Reflect.get(body, 'resources')).flatMap((resource) => {
    const uri = givenText(resource, 'uri');
    return uri ? [{ uri, shared: getField(resource, 'shared', 'flag') === true }] : [];
  });
  const [html, uri] = [givenText(body, 'html'), givenText(body, 'uri')];
  return {
    key,
    version: givenText(definition, 'version'),
    body: { version: givenText(body, 'version'), html, uri, resources },
  };
}

function getPart(source: unknown, name: string): object | null {
  if (typeof source !== 'object' || source === null) return null;
  const part: unknown = Reflect.get(source, name);
  return typeof part === 'object' ? part : null;
}

/** The applet that a widget names, whether the widget is stored or plain. */
export function appletOfWidget(widget: object, programId: string): AppletEnvelope | null {
  const applet = appletEnvelopeFromDefinition(Reflect.get(widget, 'applet'));
  return applet && { ...applet, key: appletKeyIn(programId, applet.key) };
}
