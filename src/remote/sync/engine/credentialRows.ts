/**
 * Secrets that travel with records. They go to the phone's secure store and are never written
 * into the database or a log, whichever way their rows arrive.
 */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Row } from '@/data/records/base/rows';
import { type SecureResult, SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';

type StoreOne = (recordId: string, name: string, value: PlainObject) => Promise<SecureResult>;

const storeForApp: StoreOne = (_recordId, name, value) =>
  SecureStorageService.storeCredentials(SecurityDomain.APP, name, value);

/** Of other types, secrets are dropped. */
const STORES: Readonly<Record<string, StoreOne>> = {
  CardMaster: SecureStorageService.setMerchantCredential,
  Card: SecureStorageService.setCardCredential,
};

/** A settings row that holds nothing but the app's secrets. */
const appCredentialsOf = (type: string, { kind, data }: Row): PlainObject | null =>
  type === 'Settings' && kind === 'Credentials' && isObject(data) ? data : null;

async function storeAll(store: StoreOne, recordId: string, credentials: PlainObject): Promise<boolean> {
  const storing = Object.entries(credentials).flatMap(([name, value]) =>
    isObject(value) ? [store(recordId, name, value)] : [],
  );
  return (await Promise.all(storing)).every(({ success }) => success);
}

export interface RowId {
  type: string;
  id: string;
}

/**
 * Stores the secrets of the rows. Answers the rows as the database may have them, and which ones
 * had a secret that could not be stored, so that they can be asked for again.
 */
export async function withoutCredentials(
  rows: readonly Row[],
  typeOf: (row: Row) => string,
): Promise<{ rows: Row[]; unstored: RowId[] }> {
  const unstored: RowId[] = [];
  const storing: Array<Promise<void>> = [];
  const put = async (store: StoreOne, row: RowId, credentials: PlainObject): Promise<void> => {
    if (!(await storeAll(store, row.id, credentials))) unstored.push(row);
  };
  const kept = rows.flatMap<Row>((row) => {
    const id = { type: typeOf(row), id: String(row.id) };
    const appCredentials = appCredentialsOf(id.type, row);
    if (appCredentials) {
      storing.push(put(storeForApp, id, appCredentials));
      return [];
    }
    if (!isObject(row.credentials)) return row;
    const { credentials, ...rest } = row;
    const store = STORES[id.type];
    if (store && isObject(credentials)) storing.push(put(store, id, credentials));
    return rest;
  });
  await Promise.all(storing);
  return { rows: kept, unstored };
}
