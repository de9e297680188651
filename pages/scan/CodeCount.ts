/*
 * Keeps the count of one code as the raw text of a stepper, so that the field may be empty while
 * the user types. Each edit stores the text and tells the owner to draw again.
 */
import { unknownUnit } from '../../records/unit';
import type { TemplateResult } from '../../services/ui/html';
import { stepper } from '../../services/ui/stepper';
import { texts } from '../../services/ui/texts';
import { toast } from '../../services/ui/toast';

const t = texts('pages', 'codeCount');

/** How many there shall be of a code that has just been scanned. */
export class CodeCount {
  private typed = '1';

  constructor(private readonly changed: () => void) {}

  get count(): number {
    // Empty text, "0" and "abc" give 1, so the owner can read a count before the field is left.
    return Number(this.typed) || 1;
  }

  private enter(text: string) {
    this.typed = text;
    this.changed();
  }

  private leave() {
    if (Number(this.typed) > 0) return;
    toast(t('订货量最少1件'), 'tips');
    this.enter('1');
  }

  view(): TemplateResult {
    return stepper({
      value: this.typed,
      unit: unknownUnit,
      min: 1,
      changed: (text) => this.enter(text),
      left: () => this.leave(),
    });
  }
}
