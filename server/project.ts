/** The project's folder, from the sources as from what is built of them. */
export const project = new URL('..', import.meta.url);
