/** Leaves the client for another address, which gets the present query. */
export function leaveFor(address: string): void {
  const query = location.search.slice(1);
  const joint = address.indexOf('?') > 0 ? '&' : '?';
  location.href = query ? `${address}${joint}${query}` : address;
}
