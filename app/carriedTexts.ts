import { setTexts, type TextKeys } from '../services/ui/texts';
import { store } from './store';

/** Pages with a window of their own carry their texts along, since they may open without a network. */
interface CarriedTexts {
  keys: TextKeys;
  tables: Record<string, Record<string, string> | undefined>;
}

const carried = document.getElementById('texts')?.textContent;
const language = store.get('langCode')?.toLowerCase();
const { keys, tables }: CarriedTexts = JSON.parse(carried || '{"tables":{}}');
const table = language && tables[language];
if (table) {
  document.documentElement.lang = language;
  setTexts(language, keys, (key) => table[key]);
}
