/** The app's one database file, in its documents folder. */
export const DB_PATH = 'orvik.realm';

/**
 * A file of an older version or with other schemas is replaced, not migrated: the server then sends
 * all rows again, with what is new in them. Raise it when only the meaning of stored values changes.
 *
 * 5: earlier versions have also stored what brands' services answered, such as settings with a key for payments.
 */
export const CURRENT_SCHEMA_VERSION = 5;
