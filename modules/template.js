/** Changes a text of the generated project, and fails when its template has become another one. */
exports.replaceOnce = (text, pattern, replacement) => {
  if (!pattern.test(text)) throw new Error(`The template has changed: ${pattern} is not in it`);
  return text.replace(pattern, replacement);
};
