/** What the sheet over the map shows: the list, the places of a number, one place, each above the last. */
import { useMemo, useState } from 'react';

type View =
  | { readonly type: 'list' }
  | { readonly type: 'cluster'; readonly placeIds: readonly string[] }
  | { readonly type: 'detail'; readonly placeId: string };

const LIST: View = { type: 'list' };

/** Places are named by their ids: one that changes or goes while it is shown is seen as it is. */
export function useContentStack(firstPlaceId?: string) {
  const [views, setViews] = useState<readonly View[]>(() =>
    firstPlaceId ? [LIST, { type: 'detail', placeId: firstPlaceId }] : [LIST],
  );
  const actions = useMemo(
    () => ({
      pushCluster: (placeIds: readonly string[]) => setViews([LIST, { type: 'cluster', placeIds }]),
      /** From a number the way back leads to that number. */
      pushDetail: (placeId: string) =>
        setViews((shown) => {
          const cluster = shown.find((view) => view.type === 'cluster');
          const detail: View = { type: 'detail', placeId };
          return cluster?.placeIds.includes(placeId) ? [LIST, cluster, detail] : [LIST, detail];
        }),
      goBack: () => setViews((shown) => (shown.length > 1 ? shown.slice(0, -1) : shown)),
      reset: () => setViews([LIST]),
    }),
    [],
  );
  return { currentView: views.at(-1) ?? LIST, actions };
}
