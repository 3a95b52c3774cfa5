/**
 * Who may call the product's own servers for what: they take whoever calls for the person. The product itself may make
 * all calls but those that answer with the tokens of the sign-in. A brand's page may call the services of brands and
 * what `PAGE_CALLS` opens, and names nothing that belongs to another brand; for all else the person is asked. Before
 * what anybody can have written they are asked each time.
 */
import { ACTION } from '@/core/errors/codes';
import { DEFAULT_TENANT } from '@/core/settings/baseSettings';
import { PAGE_CALLS } from '@/core/settings/pageCalls';
import { isFilled, type PlainObject } from '@/core/util/objects';
import { ORVIK_ID } from '@/data/records/cards/cardMaster';
import { findAnyRecord } from '@/data/repositories/anyRecord';
import { type Address, hostOf } from '@/platform/address';
import { fieldsIn, readBody } from '@/remote/api/request/fields';
import { type OwnCall, readOwnCall } from '@/remote/api/request/ownCalls';
import type { RemoteSettings } from '@/remote/api/types';
import type { CommandRun } from '../../command/baseCommand';
import { askToAct } from '../../command/consent';
import { asWritten, type CommandData, memberIn, recordIn, sealed, textIn } from '../../command/data';
import { failed } from '../../command/results';
import type { CommandServices } from '../../command/services';
import { refuseStranger, refuseUnwanted } from '../../command/verb';
import type { CommandResult } from '../../types';
import { RemoteAction } from '../../vocabulary';
import { purposeOf } from './givenAway';
import { refuseData } from './target';

const ID = /(?<![\da-f])[\da-f]{24}(?![\da-f])/gi;
/** Names what the person has. In a request the others name what the brand has to give. */
const HELD = /^(?:card|offer|reward)Ids?$/i;
const HELD_FOR_REQUEST = /^cardIds?$/i;
/** By these a server would do something else than the address says, or for somebody else. */
const DECISIVE_HEADER = /^x-(?:orvik|http-method|method|original|rewrite|forwarded)/i;
const HARMLESS_HEADER = /^accept/i;

const idsIn = (fields: unknown): string[] => fieldsIn(fields).flatMap(({ text }) => text.match(ID) ?? []);

const find = (id: string) => findAnyRecord(id) ?? findAnyRecord(id.toLowerCase());

/** Whether the call is about something that the phone doesn't know, and the server may. */
function namesUnknown({ word, name: call, named }: OwnCall, fields: unknown): boolean {
  // What a code stands for is on the server, and for everybody.
  if (!word || word === 'actions') return false;
  const names = call?.endsWith('.request') ? HELD_FOR_REQUEST : HELD;
  const held = fieldsIn(fields).flatMap(({ name, text }) => (text && names.test(name) ? text : []));
  return [...named, ...held].some((id) => !find(id));
}

function ruleOf({ word, name = '' }: OwnCall): 'open' | 'closed' | 'asked' {
  if (!word) return 'open';
  if (!name) return 'closed';
  return PAGE_CALLS[name] ?? PAGE_CALLS[name.replace(/\.[^.]+$/, '')] ?? 'asked';
}

function headersFor({ word }: OwnCall, headers: PlainObject): PlainObject {
  const given = Object.entries(headers);
  const isTaken = (name: string) => (word ? HARMLESS_HEADER.test(name) : !DECISIVE_HEADER.test(name));
  return Object.fromEntries(given.filter(([name]) => isTaken(name)));
}

const refuseCall = (): CommandResult =>
  failed(ACTION.ACTION_NO_PERMISSION, 'Nobody but the app itself calls this', { action: RemoteAction.API });

/** What it names beside the parts of its path. */
const fieldsOf = (address: string, data: CommandData): readonly unknown[] => [
  [...new URL(address).searchParams].map(([name, value]) => ({ [name]: value })),
  asWritten(data).body,
  asWritten(data).params,
];

/** Whether a brand's page may name all that the call is about. Codes and links speak for no brand. */
async function namesOnlyOwn({ path, named }: OwnCall, fields: unknown, run: CommandRun): Promise<boolean> {
  for (const record of [run.context.card, ...[...named, ...idsIn([path, fields])].map(find)]) {
    if (!(await run.admit('ownBrand', record))) return false;
  }
  return true;
}

/** Whether the call needs no question, or the person has said yes to it, and shown that it is them. */
async function findAgreement(
  call: OwnCall,
  data: CommandData,
  run: CommandRun,
  { cardMasterService }: Services,
): Promise<'needless' | 'given' | 'refused'> {
  const record = call.named.map(find).find(Boolean);
  const program = record?.masterId ? ((await cardMasterService.findById(record.masterId)) ?? undefined) : undefined;
  const purpose = purposeOf(call.name, recordIn(data, 'body'), { program, ...record });
  if (!purpose) return refuseData('The call has to say how much it gives to whom');
  const isHarmless = ruleOf(call) === 'open' && purpose === 'unsaid';
  if (isHarmless && !namesUnknown(call, fieldsOf(call.address, data)) && (await run.admit('brandItself')))
    return 'needless';
  const brand = call.word ? program : run.context.cardMaster;
  const question =
    purpose === 'unsaid' ? askToAct(run.command.context?.asker, brand, new URL(call.address).host) : purpose;
  return (await run.agree(question)) ? 'given' : 'refused';
}

type Services = Pick<CommandServices, 'cardMasterService'> & { readonly settings: RemoteSettings };

interface Admitted {
  /** As the server will read it; nothing else may be sent. */
  readonly address: string;
  readonly data: CommandData;
  /** Whoever asked speaks for the card alone, not for the person. */
  readonly isForCard: boolean;
  /** The phone's owner has been asked, and need not be again. */
  readonly isConfirmed: boolean;
}

/** Servers of brands take a page for what it is, and whoever follows a code or a link is asked. */
export async function enterOthersServer(
  data: CommandData,
  address: Address,
  run: CommandRun,
): Promise<Admitted | { readonly refusal: CommandResult }> {
  const { asker } = run.command.context ?? {};
  const isConfirmed = asker?.open !== undefined;
  if (isConfirmed && !(await run.agree(askToAct(asker, run.context.cardMaster, hostOf(address)))))
    return { refusal: refuseUnwanted(RemoteAction.API) };
  return { address, data, isForCard: false, isConfirmed };
}

export async function enterOwnServer(
  given: CommandData,
  target: string,
  run: CommandRun,
  services: Services,
): Promise<Admitted | { readonly refusal: CommandResult }> {
  const method = (textIn(given, 'method') ?? refuseData('method is required')).toUpperCase();
  const call = readOwnCall(target, method, services.settings);
  const { address, word } = call;
  const body = readBody(asWritten(given).body);
  const data = sealed({ ...given, body });
  if (word && isFilled(body) && typeof body !== 'object') refuseData('The body of this call has to be JSON');
  const isProduct = await run.admit('brandItself', { masterId: ORVIK_ID });
  if (word === 'accounts' || (ruleOf(call) === 'closed' && !isProduct)) return { refusal: refuseCall() };
  if (isProduct) return { address, data, isForCard: false, isConfirmed: false };

  // Servers go by either, and people are asked about one.
  const isTwofold = word && method !== 'GET' && new URL(address).search;
  if (isTwofold) refuseData('The fields of this call belong into its body');
  const action = RemoteAction.API;
  if (!(await namesOnlyOwn(call, fieldsOf(address, data), run))) return { refusal: refuseStranger(action) };
  const agreement = await findAgreement(call, data, run, services);
  if (agreement === 'refused') return { refusal: refuseUnwanted(action) };
  const rest = {
    headers: headersFor(call, { ...recordIn(given, 'headers') }),
    // Whose customer the person is follows from the card.
    ...(memberIn(given, 'tenant') && {
      tenant: { code: run.context.cardMaster?.tenant?.code ?? DEFAULT_TENANT },
    }),
    ...(word && { formData: undefined }),
  };
  return { address, data: sealed({ ...data, ...rest }), isForCard: !word, isConfirmed: agreement === 'given' };
}
