/** What every request to the business server is answered with. */
export interface Envelope<T = unknown, Real = T> {
  code: number;
  message?: string;
  data: T;
  /** The reply before hidden prices were masked. */
  oldData?: Envelope<Real>;
}
