import { publish } from '../../app/pageLoader';
import type { Page } from '../../app/Screen';
import { open } from '../../app/views';
import { texts } from '../../services/ui';
import { AdUnitsController } from './AdUnitsController';

const t = texts('corpPages', 'unitDetail');

/** A unit on a page of its own, which another one changes. */
export class UnitDetailController extends AdUnitsController {
  override pageInit(page: Page) {
    super.pageInit({ ...page, query: { ...page.query, action: 'view' } });
  }

  /** Whoever comes here may try to delete it. */
  protected override words() {
    return { ...super.words(), remove: t('删除计量单位') };
  }

  afterFromPageBack({ fromPage }: Page) {
    if (fromPage?.name === 'adUnits') void this.load();
  }

  protected override edit = () => void open(`corpPages/adUnits.html?action=edit&id=${this.page.query.id}`);
}
publish({ UnitDetailController });
