/** Shipped files as the bundler gives them to the app: a number that stands for the file. */
declare module '*.ttf' {
  const asset: number;
  export default asset;
}
declare module '*.m4a' {
  const asset: number;
  export default asset;
}
declare module '*.mp3' {
  const asset: number;
  export default asset;
}
declare module '*.png' {
  const asset: number;
  export default asset;
}
declare module '*.webp' {
  const asset: number;
  export default asset;
}
