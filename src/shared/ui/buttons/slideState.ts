interface SlideState {
  /** The thumb is at or past the threshold. */
  readonly isQualified: boolean;
  /** Confirmed, and the caller is working. */
  readonly isProceeding: boolean;
  readonly isSliding: boolean;
}

export type SlideAction =
  | { readonly type: 'SET_QUALIFIED' | 'SET_SLIDING'; readonly payload: boolean }
  | { readonly type: 'UPDATE_MULTIPLE'; readonly payload: Partial<SlideState> }
  | { readonly type: 'RESET' };

const IDLE: SlideState = { isQualified: false, isProceeding: false, isSliding: false };

export function initialSlideState(isProceeding: boolean): SlideState {
  return { ...IDLE, isProceeding };
}

export function slideReducer(state: SlideState, action: SlideAction): SlideState {
  switch (action.type) {
    case 'SET_QUALIFIED':
      return { ...state, isQualified: action.payload };
    case 'SET_SLIDING':
      return { ...state, isSliding: action.payload };
    case 'UPDATE_MULTIPLE':
      return { ...state, ...action.payload };
    case 'RESET':
      return IDLE;
    default:
      return state;
  }
}
