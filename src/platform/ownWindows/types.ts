/** Whether what covers all of the screen gets a window of the system's own, which hears the way back by itself. */
export type HasOwnWindows = boolean;
