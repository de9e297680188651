/** Moves a list's default entry, the last one if there are several, to its front. */
export function sortDefault<List>(list: List): List {
  if (!Array.isArray(list)) return list;
  for (let index = list.length - 1; index >= 0; index--) {
    if (!list[index]?.isDefault) continue;
    list.unshift(...list.splice(index, 1));
    break;
  }
  return list;
}
