/** A tree of texts; a key is the dotted path to one. */
export interface TranslationTable {
  readonly [key: string]: string | TranslationTable;
}

/** The keys of another table, each with a text of its own: a language that misses one does not compile. */
export type Translated<Table> = {
  readonly [Key in keyof Table]: Table[Key] extends string ? string : Translated<Table[Key]>;
};

type Paths<Table> = {
  [Key in keyof Table & string]: Table[Key] extends string ? Key : `${Key}.${Paths<Table[Key]>}`;
}[keyof Table & string];

/** A text that depends on a number is asked for without the ending of its variant. */
type WithoutPlural<Key extends string> = Key extends `${infer Base}_${'zero' | 'one' | 'other'}` ? Base | Key : Key;

export type KeyOf<Table> = WithoutPlural<Paths<Table>>;
