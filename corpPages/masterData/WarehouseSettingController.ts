/*
 * Lets someone choose a warehouse and type its stock, then hands the figures to the page before.
 * pageInit takes over the levels, show makes one of them current, and confirm returns a changed
 * copy, while leaving returns the levels as they came. A number that was typed but not confirmed
 * is lost when another warehouse is chosen.
 */
import { publish } from '../../app/pageLoader';
import { router } from '../../app/router';
import { type Page, Screen } from '../../app/Screen';
import { back } from '../../app/views';
import { chooseEntry } from '../../services/pickers/smartSelect/chooseEntry';
import {
  bottomButton,
  choiceField,
  html,
  navbar,
  oneAtATime,
  shownField,
  textField,
  texts,
  toast,
} from '../../services/ui';
import { levelOf, type StockLevel, withInventory } from './stockLevels';

const t = texts('corpPages', 'warehouseSetting');

/** How much of a product lies in a warehouse, for whoever has asked: nothing is saved here. */
export class WarehouseSettingController extends Screen {
  private levels: StockLevel[] = [];
  /**
   * Set by show before it calls update, as view reads it without a check.
   */
  private level!: StockLevel;
  private typed = '';

  pageInit({ query: { warehouseList = [], id } }: Page) {
    this.levels = warehouseList;
    // Without an id the first level is taken. If there are no levels either, levelOf gives one
    // with zeros and no warehouse.
    this.show(levelOf(this.levels, id ? Number(id) : this.levels[0]?.iStockId));
  }

  private show(level: StockLevel) {
    this.level = level;
    this.typed = String(level.iInventory);
    this.update();
  }

  private readonly choose = oneAtATime(async () => {
    const chosen = await chooseEntry({
      pageTitle: t('库存设置'),
      serverUrl: router.HTTP_AGENT_GETSTOCKS,
      selectValue: this.level.iStockId,
    });
    // The name matters only for a warehouse that has no level yet. One that has keeps its own
    // figures and name.
    if (chosen) this.show(levelOf(this.levels, Number(chosen.value), chosen.name));
  });

  private readonly confirm = () => {
    // The text is tested, not the number: "0" passes as an empty warehouse, while an empty field
    // only brings up the hint.
    if (this.typed) void back({ backData: withInventory(this.levels, this.level, Number(this.typed)) });
    else toast(t('请填写现存量'), 'tips');
  };

  private readonly leave = () => void back({ backData: this.levels });

  view() {
    // What is available is worked out anew while one types, by the same sum as in withInventory:
    // 15 typed with 20 taken by orders shows -5.
    const { oStock, iUsedInventory } = this.level;
    return html`
      ${navbar({ title: t('库存设置'), back: this.leave })}
      <div class="page-content">
        <section class="card">
          ${choiceField({ label: t('选择仓库'), value: oStock?.cName || t('全部'), choose: this.choose })}
          ${textField({
            label: t('现存量'),
            value: this.typed,
            required: true,
            placeholder: t('请填写现存量'),
            keyboard: 'integer',
            changed: (text) => {
              this.typed = text;
              this.update();
            },
          })}
          ${shownField(t('订单占用量'), iUsedInventory)}
          ${shownField(t('可用库存量'), Number(this.typed) - iUsedInventory)}
        </section>
      </div>
      ${bottomButton(t('确定'), this.confirm)}`;
  }
}
publish({ warehouseSettingController: WarehouseSettingController });
