import { useEffect, useState } from 'react';
import { network } from '@/platform/network';

const GLYPHS: Readonly<Partial<Record<string, string>>> = { wifi: 'wifi', cellular: 'signal-cellular-alt' };

export function useConnection(): { readonly isConnected: boolean; readonly glyph: string } {
  const [{ isConnected, type }, setState] = useState({ isConnected: true, type: '' });
  useEffect(() => network.watch(setState), []);
  return { isConnected, glyph: isConnected ? (GLYPHS[type] ?? 'cloud-done') : 'wifi-off' };
}
