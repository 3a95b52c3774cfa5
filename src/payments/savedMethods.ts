/** How the person pays, as the phone keeps it safe. */
import { isObject } from '@/core/util/objects';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';

/** Of all payment companies together; none when they can't be read. */
export async function countSavedMethods(personId: string): Promise<number> {
  const { data } = await SecureStorageService.getCredentials(SecurityDomain.PAYMENT, `${personId}.methods`);
  return Object.values(isObject(data) ? data : {}).flat().length;
}
