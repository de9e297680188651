/*
 * Holds the period and customer category of a card and draws the controls for them. Either a
 * preset or days of the user's own are in force, and condition turns whichever it is into request
 * parameters. Each choice is reported through changed, upon which the card fetches again.
 */
import { bottomButton, chips, dayPair, html, openSheet, texts, toast } from '../../services/ui';
import { type Category, categoryLink } from './categoryLink';
import { chosenDays, ownPeriod, type Period, shortDay, today } from './periods';

const t = texts('corpPages', 'scope');

interface Preset {
  text: string;
  period: () => Period;
}

interface ScopeOptions {
  presets: Preset[];
  /** The one in force at first. */
  first: number;
  /** One day makes no range here. */
  needsTwoDays?: boolean;
  changed: () => void;
}

/** Of which days and of which customers a card shows figures. */
export class Scope {
  /** Absent while days of the user's own count. */
  private preset?: Preset;
  private days: string[] = [];
  private category?: Category;

  constructor(private readonly options: ScopeOptions) {
    this.preset = options.presets[options.first];
  }

  /**
   * A preset is worked out anew at each reading, so that '今天' moves along with the calendar.
   */
  get condition() {
    return { ...(this.preset?.period() ?? ownPeriod(this.days)), agentCategoryId: this.category?.id ?? '' };
  }

  /**
   * Sets both fields together: a preset clears the user's days, and days clear the preset. The
   * change is reported last, as the listener reads condition at once.
   */
  private take(preset?: Preset, days: string[] = []): void {
    this.preset = preset;
    this.days = days;
    this.options.changed();
  }

  private chooseDays(): void {
    // A copy to edit, so closing the sheet without confirming leaves the scope as it was.
    let days: [string, string] = [this.days[0] ?? '', this.days[1] ?? ''];
    const finish = () => {
      const chosen = chosenDays(days);
      // The sheet stays open here, so that the second day can be added.
      if (this.options.needsTwoDays && chosen.length === 1) {
        toast(t('请选择2个日期'), 'tips');
        return;
      }
      sheet.close();
      // Confirming without any day just closes the sheet, and the former period stays in force.
      if (chosen.length > 0) this.take(undefined, chosen);
    };
    const sheet = openSheet({
      title: () => t('自定义日期'),
      content: () => html`
        <div class="own-days">
          ${dayPair({
            label: t('自定义日期'),
            days,
            latest: today(),
            changed: (changed) => {
              days = changed;
              sheet.update();
            },
          })}
        </div>`,
      foot: () => bottomButton(t('确定'), finish),
    });
  }

  periodChips() {
    const own = this.days.map(shortDay).join(t('至')) || t('自定义日期');
    return chips<Preset | undefined>({
      items: [
        ...this.options.presets.map((preset) => ({ value: preset, text: preset.text })),
        { value: undefined, text: own },
      ],
      // Compares the objects themselves. With days of the user's own preset is undefined, which
      // matches the last chip; tapping that one opens the sheet again with those days filled in.
      isOn: (preset) => preset === this.preset,
      tapped: (preset) => (preset ? this.take(preset) : this.chooseDays()),
    });
  }

  categoryLink() {
    return categoryLink(this.category, (category) => {
      this.category = category;
      this.options.changed();
    });
  }
}
