/** Whether all pictures of a view are there, for whoever would else wait until each has told so. */
export type HasLoadedPictures = (view: unknown) => boolean;

/**
 * Loads a picture that is drawn later. What this returns says whether it would be there at once, and keeps it at hand
 * for as long as it is kept itself.
 */
export type PreloadPicture = (link: string) => () => boolean;
