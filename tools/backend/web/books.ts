/** What the bookshop's search finds. */
const BOOKS = [
  { title: 'The Lighthouse Ledger', price: 'S$24.90' },
  { title: 'Salt for the Journey', price: 'S$16.50' },
  { title: 'Nine Quiet Sundays', price: 'S$19.00' },
  { title: 'The Salt Road', price: 'S$21.00' },
];

export const findBooks = (query: string) => {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  return BOOKS.filter(({ title }) => words.every((word) => title.toLowerCase().includes(word)));
};

const address = (title: string): string => `/sites/pagewright/books?q=${encodeURIComponent(title)}`;

/** In the form in which many shops answer while somebody types. */
export const suggestBooks = (query: string) => {
  const products = findBooks(query).map((book) => ({ ...book, url: address(book.title), available: true }));
  const queries = products.length > 1 ? [{ text: `${query.trim()} stories`, url: address(query) }] : [];
  return { resources: { results: { products, queries, collections: [] } } };
};
