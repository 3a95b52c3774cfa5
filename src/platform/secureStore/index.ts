import * as SecureStorage from 'expo-secure-store';
import { getAllGenericPasswordServices, getGenericPassword, resetGenericPassword } from 'react-native-keychain';
import type { SecureStore, SecureStoreOptions } from './types';

/** The system's store takes letters, digits, ".", "-" and "_": any other character is spelled by its code. */
const entryName = (server: string): string =>
  server.replace(/[^A-Za-z0-9.-]/g, (character) => `_${character.charCodeAt(0).toString(16)}_`);

const toSystemOptions = (options?: SecureStoreOptions): SecureStorage.SecureStoreOptions => ({
  requireAuthentication: options?.accessControl !== undefined,
  authenticationPrompt: options?.authenticationPrompt,
  // An iPhone that lies locked still gets pushes, and answers the server in the person's name.
  keychainAccessible: SecureStorage.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY,
});

export const secureStore: SecureStore = {
  set: (server, username, password, options) =>
    SecureStorage.setItemAsync(entryName(server), JSON.stringify({ username, password }), toSystemOptions(options)),
  get: async (server, options) => {
    const entry = await SecureStorage.getItemAsync(entryName(server), toSystemOptions(options));
    return entry === null ? null : JSON.parse(entry);
  },
  delete: (server) => SecureStorage.deleteItemAsync(entryName(server)),
  // The previous generation kept its entries with another library, which alone can open them. Two processes of the app
  // that use it at once fail: it is touched only until everything is taken over.
  legacy: {
    services: getAllGenericPasswordServices,
    get: async (service) => {
      const entry = await getGenericPassword({ service });
      return entry ? { username: entry.username, password: entry.password } : null;
    },
    delete: async (service) => {
      await resetGenericPassword({ service });
    },
  },
};
