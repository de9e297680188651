/** Many phones keep the browser with which they were sold. This is what those up to 2021 lack; no others load it. */

function lend(owner: object, name: string, value: unknown): void {
  if (!(name in owner)) Object.defineProperty(owner, name, { value, configurable: true, writable: true });
}

function at(this: ArrayLike<unknown>, index: number): unknown {
  return this[index < 0 ? this.length + index : index];
}

/** Of the records that we copy, which hold no more than JSON does. */
function copy(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copy);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, copy(field)]));
}

function replaceAll(this: string, text: string, by: string) {
  return this.split(text).join(by);
}

lend(Array.prototype, 'at', at);
lend(String.prototype, 'at', at);
lend(String.prototype, 'replaceAll', replaceAll);
lend(Object, 'hasOwn', (owner: object, name: string) => Object.getOwnPropertyDescriptor(owner, name) !== undefined);
lend(window, 'structuredClone', copy);

export {};
