/** Credentials that come with a record never stay in it: each kind gets an entry of its own in the secure store. */
import { isObject } from '@/core/util/objects';
import type { Values } from '@/data/repositoryBase/modelRepository';

type Store = (kind: string, credential: unknown) => Promise<unknown>;

/** The data without them, once they are stored. */
export async function moveCredentials({ credentials, ...data }: Values, store: Store): Promise<Values> {
  const kinds = Object.entries(isObject(credentials) ? credentials : {});
  await Promise.all(kinds.filter(([, credential]) => isObject(credential)).map(([kind, value]) => store(kind, value)));
  return data;
}
