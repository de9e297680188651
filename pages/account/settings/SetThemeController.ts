/*
 * Offers a fixed list of themes and marks the one in use. A choice is stored on the device and
 * applied at once, before PickScreen goes on with its own handling of it.
 */
import { publish } from '../../../app/pageLoader';
import { applyOwnTheme } from '../../../app/shell/themes';
import { store } from '../../../app/store';
import { PickScreen } from '../../../services/pickers/PickScreen';
import { html, texts } from '../../../services/ui';

const t = texts('pages', 'setTheme');

interface Theme {
  /** Names its stylesheet. */
  en: string;
  name: string;
  colour: string;
}

/**
 * A function and not a constant, so that the names are looked up through t at each call.
 */
const themes = (): Theme[] => [
  { en: 'default', name: t('默认主题'), colour: '#06c1ae' },
  { en: 'lightBlue', name: t('浅蓝主题'), colour: '#03bfff' },
  { en: 'blue', name: t('蓝色主题'), colour: '#0c479d' },
  { en: 'orange', name: t('橘色主题'), colour: '#ff5400' },
  { en: 'red', name: t('红色主题'), colour: '#e62d28' },
];

/** Lets the user choose the colours of the client on this device. */
export class SetThemeController extends PickScreen<Theme> {
  protected title = () => t('主题状态');
  protected fetch = async () => themes();
  protected result = ({ en }: Theme) => ({ theme: en });

  protected row({ en, name, colour }: Theme) {
    const picture = html`<span class="theme-colour" style="background:${colour}"></span>`;
    // As long as nothing has been stored, the first theme is marked.
    return { name, picture, chosen: en === (store.get('defaultTheme') ?? 'default') };
  }

  protected override choose(theme: Theme) {
    // The next call is handed no theme, so the choice has to be in the store before it.
    store.set('defaultTheme', theme.en);
    applyOwnTheme();
    super.choose(theme);
  }
}
publish({ SetThemeController });
