/**
 * How the app's browser calls itself: as the phone's browser does, without the mark of a web view,
 * for which some shops and banks refuse to work, and with the app's name.
 */
import { useEffect, useState } from 'react';
import { app } from '@/core/device/deviceFacts';
import { webData } from '@/platform/webData';

const toProductName = (userAgent: string): string => {
  const name = userAgent.replace(/;\s*wv(?=\))/, '').trim();
  return !name || name.includes('Orvik/') ? name : `${name} Orvik/${app.version}`;
};

let asked: Promise<string> | undefined;

function getProductUserAgent(): Promise<string> {
  asked ??= webData.userAgent().then(toProductName);
  return asked;
}

/** Null at first, an empty text when the phone can't tell; the web view then keeps its own. */
export function useProductUserAgent(): string | null {
  const [userAgent, setUserAgent] = useState<string | null>(null);
  useEffect(() => {
    let isMounted = true;
    void getProductUserAgent().then((name) => isMounted && setUserAgent(name));
    return () => {
      isMounted = false;
    };
  }, []);
  return userAgent;
}
