/** A real phone needs no stand-ins: the browser's file of this name puts them into its console. */
export {};
