/** A big library that few screens draw with. It comes with the first of them, or earlier when somebody fetches it. */
import { useEffect, useState } from 'react';
import { logger } from '@/core/log/logger';

const log = logger('LateLibrary');

export class LateLibrary<Library extends object> {
  loaded: Library | undefined;

  constructor(private readonly load: () => Promise<Library>) {}

  /** Never fails: a browser that has lost its network gets null, and asks again another time. */
  readonly fetch = async (): Promise<Library | null> => {
    try {
      this.loaded ??= await this.load();
      return this.loaded;
    } catch (cause) {
      log.warn('library.missing', {}, cause);
      return null;
    }
  };
}

/** Undefined while it comes, null when it can't be had. */
export function useLibrary<Library extends object>(late: LateLibrary<Library>): Library | null | undefined {
  const [library, setLibrary] = useState<Library | null | undefined>(late.loaded);
  useEffect(() => {
    let isGone = false;
    void late.fetch().then((found) => {
      if (!isGone) setLibrary(found);
    });
    return () => {
      isGone = true;
    };
  }, [late]);
  return library;
}
