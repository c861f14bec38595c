/**
 * Where an ad's photo is loaded from: its link. Only in the demo the services' hosts are reserved names that nobody
 * serves (see `.env.demo`), and the demo server has the photo under the same path.
 */
export const photoAddress = (link: string): string =>
  import.meta.env.MODE === 'demo' ? link.replace(/^https:\/\/[\w.]+-images\.example(?=\/media\/)/, '') : link
