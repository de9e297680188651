import type { ProductClass } from '../../../records/product';

/** A second-level class with what stands under it. */
export interface ClassSection {
  heading: ProductClass;
  tiles: ProductClass[];
}

/** A class without children stands for itself, so that every heading has a tile. */
export const sectionsOf = (topClass: ProductClass): ClassSection[] =>
  (topClass.lsChildClass ?? []).map((heading) => ({
    heading,
    tiles: heading.lsChildClass?.length ? heading.lsChildClass : [heading],
  }));
