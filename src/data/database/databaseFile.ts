/** The app's one database file, in its documents folder. */
export const DB_PATH = 'orvik.realm';

/** A file of an older version is replaced, not migrated: raise it with every change of a schema. */
export const CURRENT_SCHEMA_VERSION = 4;
