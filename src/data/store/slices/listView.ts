import type { PayloadAction } from '@reduxjs/toolkit';

type SortOrder = 'asc' | 'desc';
export interface Sorting {
  sortBy: string;
  sortOrder: SortOrder;
}
/** How a person has a list shown. */
export interface ListView extends Sorting {
  filters: Record<string, unknown>;
  viewMode: string;
}

/** The actions of every slice that holds a list's view. */
export const listViewReducers = {
  setFilters: (state: ListView, { payload }: PayloadAction<Record<string, unknown>>) => {
    Object.assign(state.filters, payload);
  },
  clearFilters: (state: ListView) => {
    state.filters = {};
  },
  setSorting: (state: ListView, { payload }: PayloadAction<Sorting>) => {
    state.sortBy = payload.sortBy;
    state.sortOrder = payload.sortOrder;
  },
  toggleSortOrder: (state: ListView) => {
    state.sortOrder = state.sortOrder === 'asc' ? 'desc' : 'asc';
  },
  setViewMode: (state: ListView, { payload }: PayloadAction<string>) => {
    state.viewMode = payload;
  },
};
