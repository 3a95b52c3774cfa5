import { isManagedCard } from '@/data/records/cards/cardMaster';
import type { BaseCardStrategy, CardEditInput } from './BaseCardStrategy';
import { ManagedCardStrategy } from './ManagedCardStrategy';
import { UnmanagedCardStrategy } from './UnmanagedCardStrategy';

export const createCardEditStrategy = (input: CardEditInput): BaseCardStrategy =>
  isManagedCard(input.master) ? new ManagedCardStrategy(input) : new UnmanagedCardStrategy(input);
