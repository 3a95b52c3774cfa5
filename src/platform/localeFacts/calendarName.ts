/** The system's short code of the usual calendar, spelled out as the server knows it. */
export const calendarName = (code = 'gregory'): string => (code === 'gregory' ? 'gregorian' : code);
