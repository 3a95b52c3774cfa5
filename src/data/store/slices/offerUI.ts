import { createSelector, createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type ListView, listViewReducers } from './listView';

interface OfferUIState extends ListView {
  selectedOfferId: string | null;
}

interface WithOfferUI {
  offerUI?: OfferUIState;
}

export const initialState: OfferUIState = {
  selectedOfferId: null,
  filters: {},
  sortBy: 'created',
  sortOrder: 'desc',
  viewMode: 'list',
};

export const offerUISlice = createSlice({
  name: 'offerUI',
  initialState,
  reducers: {
    ...listViewReducers,
    selectOffer: (state, { payload }: PayloadAction<string | null>) => {
      state.selectedOfferId = payload;
    },
    resetState: () => initialState,
  },
});

export const { selectOffer, setFilters, clearFilters, setSorting, toggleSortOrder, setViewMode, resetState } =
  offerUISlice.actions;
export default offerUISlice.reducer;

export const selectOfferUI = (state: WithOfferUI): OfferUIState => state.offerUI ?? initialState;
export const selectSelectedOfferId = (state: WithOfferUI) => selectOfferUI(state).selectedOfferId;
export const selectOfferFilters = (state: WithOfferUI) => selectOfferUI(state).filters;
export const selectOfferSorting = createSelector([selectOfferUI], ({ sortBy, sortOrder }) => ({ sortBy, sortOrder }));
export const selectOfferViewMode = (state: WithOfferUI) => selectOfferUI(state).viewMode;
