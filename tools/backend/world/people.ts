/** A number from the range that the German regulator keeps free for fiction. */
export const DEMO_MOBILE = '+49 152 28817386';
