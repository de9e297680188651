/*
 * Gives the journeys a screen from which the app's pickers and its ask function can be called.
 * pageInit puts those functions and an empty returned list on window, where a script run in the
 * browser can reach them, and afterFromPageBack adds an entry to that list when another page leads
 * back here.
 */
import { publish } from '../../app/pageLoader';
import { type Page, type PageQuery, Screen } from '../../app/Screen';
import { ask } from '../../app/views';
import { chooseBillCustomer } from '../../services/pickers/chooseClient/chooseBillCustomer';
import { chooseOption, chooseOptions } from '../../services/pickers/corpPages/options/chooseOption';
import { chooseRegion } from '../../services/pickers/corpPages/region/chooseRegion';
import { chooseNodes } from '../../services/pickers/corpPages/tree/chooseNodes';
import { chooseContact } from '../../services/pickers/people/chooseContact';
import { chooseCustomer } from '../../services/pickers/people/chooseCustomer';
import { chooseSalesman } from '../../services/pickers/people/chooseSalesman';
import { chooseEntry } from '../../services/pickers/smartSelect/chooseEntry';
import { html, navbar } from '../../services/ui';

const openers = {
  ask,
  chooseBillCustomer,
  chooseContact,
  chooseCustomer,
  chooseEntry,
  chooseNodes,
  chooseOption,
  chooseOptions,
  chooseRegion,
  chooseSalesman,
};

export type Openers = typeof openers;

/** A page of the journeys' own: from here they open what others open, and see what comes back. */
export class OpenerController extends Screen {
  pageInit() {
    Object.assign(window, { openers, returned: [] });
  }

  afterFromPageBack({ fromPage, query }: Page) {
    const { returned } = window as unknown as { returned: PageQuery[] };
    // The query is spread last, so a from of its own would replace the page's name. Without a
    // query the entry holds from alone.
    returned.push({ from: fromPage?.name, ...query });
  }

  view() {
    return html`${navbar({ title: 'Opener' })}<div class="page-content"></div>`;
  }
}
publish({ OpenerController });
