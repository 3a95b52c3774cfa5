/** The last part of an address, without query and fragment; empty when the address ends with a folder. */
export const fileNameOf = (address: string): string =>
  address
    .replace(/[?#].*$/s, '')
    .split('/')
    .at(-1) ?? '';

/** Names come from servers, links, codes and pages, and must not lead out of their folder. */
export const isFileName = (name: string): boolean => !/^\.{0,2}$|[/\\\0]/.test(name);
