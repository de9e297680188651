/** Leaves the client for another address, which gets the present query. Nobody steps back to a client that `isEmpty`. */
export function leaveFor(address: string, isEmpty = false): void {
  const query = location.search.slice(1);
  const joint = address.indexOf('?') > 0 ? '&' : '?';
  const target = query ? `${address}${joint}${query}` : address;
  if (isEmpty) location.replace(target);
  else location.href = target;
}
