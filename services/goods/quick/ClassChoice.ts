import type { ProductClass } from '../../../records/product';
import { chips, ignoreSecondTap, nothing, sideLinks, texts } from '../../ui';

const t = texts('services', 'classChoice');

/** Up to nine classes fit above the list; of more, one place tells that there are others. */
const PLACES = 9;

/** The class that narrows the list: the first two levels in a column, the third as chips above the list. */
export class ClassChoice {
  /** From the first level down. */
  private path: ProductClass[] = [];
  private isOpen = false;
  private showsAll = false;

  constructor(
    /** Runs when another class is chosen. */
    private readonly chosen: () => void,
    private readonly update: () => void,
  ) {}

  get id(): number | undefined {
    return this.path.at(-1)?.id || undefined;
  }

  private choose(...path: ProductClass[]) {
    const before = this.id;
    this.path = path;
    if (this.id === before) this.update();
    else this.chosen();
  }

  column(classes: ProductClass[]) {
    const [first, second] = this.path;
    const tapFirst = (item: ProductClass) => {
      ignoreSecondTap();
      this.isOpen = item !== first || !this.isOpen;
      this.choose(item);
    };
    const tapSecond = (item: ProductClass, below: ProductClass) => {
      this.showsAll = false;
      this.choose(item, below);
    };
    return sideLinks(
      classes.flatMap((item) => [
        { text: item.cName, isOn: item === first && !second, tapped: () => tapFirst(item) },
        ...(item === first && this.isOpen ? (item.lsChildClass ?? []) : []).map((below) => ({
          text: below.cName,
          isOn: below === second,
          isBelow: true,
          tapped: () => tapSecond(item, below),
        })),
      ]),
    );
  }

  /** The one that is on hides the others, until it is tapped again. */
  chips() {
    const [first, second, third] = this.path;
    const classes = second?.lsChildClass ?? [];
    if (classes.length === 0) return nothing;
    const isCut = !third && !this.showsAll && classes.length > PLACES;
    const shown = third ? [third] : isCut ? classes.slice(0, PLACES - 1) : classes;
    const more = { value: undefined, text: t('展开更多') };
    return chips<ProductClass | undefined>({
      items: [...shown.map((value) => ({ value, text: value.cName })), ...(isCut ? [more] : [])],
      isOn: (item) => !!item && item === third,
      tapped: (item) => {
        ignoreSecondTap();
        if (item) {
          this.choose(first!, second!, ...(item === third ? [] : [item]));
          return;
        }
        this.showsAll = true;
        this.update();
      },
    });
  }
}
