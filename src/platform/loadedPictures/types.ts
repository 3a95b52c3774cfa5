/** Whether all pictures of a view are there, for whoever would else wait until each has told so. */
export type HasLoadedPictures = (view: unknown) => boolean;
