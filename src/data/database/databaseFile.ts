/** The app's one database file, in its documents folder. */
export const DB_PATH = 'orvik.realm';

/**
 * A file of an older version or with other schemas is replaced, not migrated: the server then sends
 * all rows again, with what is new in them. Raise it when only the meaning of stored values changes.
 */
export const CURRENT_SCHEMA_VERSION = 4;
