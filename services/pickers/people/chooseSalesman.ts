import { ask } from '../../../app/views';
import type { Salesman } from './salesmen';

/** One who sells for the supplier. `current` is the id of the present one. */
export async function chooseSalesman(current?: number | string): Promise<Salesman | undefined> {
  return (await ask<{ contact: Salesman }>('corpPages/selectSalesman.html', { selectValue: current }))?.contact;
}
