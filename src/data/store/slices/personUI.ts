import { createSelector, createSlice, type PayloadAction } from '@reduxjs/toolkit';
import { type ListView, listViewReducers } from './listView';

interface ProfileUIState {
  isEditing: boolean;
  activeTab: string;
  hasUnsavedChanges: boolean;
  /** What is wrong, by field; "general" concerns the whole profile. */
  validationErrors: Record<string, string>;
}
interface PersonUIState extends ListView {
  selectedPersonId: string | null;
  profile: ProfileUIState;
}

interface WithPersonUI {
  personUI?: PersonUIState;
}

export const initialState: PersonUIState = {
  selectedPersonId: null,
  filters: {},
  sortBy: 'modified',
  sortOrder: 'desc',
  viewMode: 'list',
  profile: { isEditing: false, activeTab: 'overview', hasUnsavedChanges: false, validationErrors: {} },
};

function discardEdits(profile: ProfileUIState): void {
  profile.isEditing = false;
  profile.hasUnsavedChanges = false;
  profile.validationErrors = {};
}

export const personUISlice = createSlice({
  name: 'personUI',
  initialState,
  reducers: {
    ...listViewReducers,
    selectPerson: (state, { payload: personId }: PayloadAction<string | null>) => {
      if (state.selectedPersonId === personId) return;
      state.selectedPersonId = personId;
      discardEdits(state.profile);
    },
    resetState: () => initialState,
    setProfileEditing: ({ profile }, { payload: isEditing }: PayloadAction<boolean>) => {
      if (isEditing) profile.isEditing = true;
      else discardEdits(profile);
    },
    setProfileActiveTab: ({ profile }, { payload }: PayloadAction<string>) => {
      profile.activeTab = payload;
    },
    setProfileHasUnsavedChanges: ({ profile }, { payload }: PayloadAction<boolean>) => {
      profile.hasUnsavedChanges = payload;
    },
    setProfileValidationError: ({ profile }, { payload }: PayloadAction<{ field: string; error: string }>) => {
      profile.validationErrors[payload.field] = payload.error;
    },
    clearProfileValidationError: ({ profile }, { payload: field }: PayloadAction<string>) => {
      delete profile.validationErrors[field];
    },
    clearAllProfileValidationErrors: ({ profile }) => {
      profile.validationErrors = {};
    },
    resetProfileEditState: ({ profile }) => discardEdits(profile),
  },
});

export const {
  selectPerson,
  setFilters,
  clearFilters,
  setSorting,
  toggleSortOrder,
  setViewMode,
  resetState,
  setProfileEditing,
  setProfileActiveTab,
  setProfileHasUnsavedChanges,
  setProfileValidationError,
  clearProfileValidationError,
  clearAllProfileValidationErrors,
  resetProfileEditState,
} = personUISlice.actions;
export default personUISlice.reducer;

const isFilled = (record: object): boolean => Object.keys(record).length > 0;

export const selectPersonUI = (state: WithPersonUI): PersonUIState => state.personUI ?? initialState;
export const selectSelectedPersonId = (state: WithPersonUI) => selectPersonUI(state).selectedPersonId;
export const selectPersonFilters = (state: WithPersonUI) => selectPersonUI(state).filters;
export const selectPersonSorting = createSelector([selectPersonUI], ({ sortBy, sortOrder }) => ({ sortBy, sortOrder }));
export const selectPersonViewMode = (state: WithPersonUI) => selectPersonUI(state).viewMode;
export const selectProfileUI = (state: WithPersonUI) => selectPersonUI(state).profile;
export const selectProfileIsEditing = (state: WithPersonUI) => selectProfileUI(state).isEditing;
export const selectProfileActiveTab = (state: WithPersonUI) => selectProfileUI(state).activeTab;
export const selectProfileHasUnsavedChanges = (state: WithPersonUI) => selectProfileUI(state).hasUnsavedChanges;
export const selectProfileValidationErrors = (state: WithPersonUI) => selectProfileUI(state).validationErrors;
export const selectHasPersonFilters = createSelector([selectPersonFilters], isFilled);
export const selectHasProfileValidationErrors = createSelector([selectProfileValidationErrors], isFilled);
export const selectCanSaveProfile = createSelector(
  [selectProfileHasUnsavedChanges, selectHasProfileValidationErrors],
  (hasUnsavedChanges, hasErrors) => hasUnsavedChanges && !hasErrors,
);
