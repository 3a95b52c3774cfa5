/**
 * Whose records the phone holds. It is noted before a sign-in counts, and so known while the person's own record is
 * still on its way.
 */
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';

const KEY = 'records.person';
const notes = openStore(MMKV_INSTANCE_IDS.VERSION);

export const phoneOwner = {
  read: (): string | undefined => notes.getString(KEY),
  note: (personId: string): void => notes.set(KEY, personId),
};
