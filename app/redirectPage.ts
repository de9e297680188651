/** The page that the address asks for: its pieces are written pages_orderDetail and oid~12*type~a. */
export function redirectPage(redirectUrl: string, redirectUrlparam: string): string {
  const parameters = redirectUrlparam
    .split('*')
    .filter(Boolean)
    .map((piece) => piece.split('~'))
    .map(([name, ...value]) => `${name}=${encodeURIComponent(value.join('~'))}`);
  return `${redirectUrl.replaceAll('_', '/')}.html?${[...parameters, 'noback=true'].join('&')}`;
}
