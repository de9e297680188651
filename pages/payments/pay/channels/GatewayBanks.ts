import { rest } from '../../../../app/rest';
import { router } from '../../../../app/router';
import { waitHere } from '../../../../app/views';
import {
  choiceField,
  html,
  type Layer,
  oneAtATime,
  openSheet,
  pickCell,
  showError,
  texts,
} from '../../../../services/ui';

const t = texts('pages', 'gatewayBanks');

export interface GatewayBank {
  BankDes: string;
  instCode: string;
  cardAttribute: string;
  cardType: string;
}

interface BankGroup {
  groupName: string;
  channels: GatewayBank[];
}

/** The bank from which a payment through the gateway comes. */
export class GatewayBanks {
  chosen?: GatewayBank;
  private groups: BankGroup[] = [];

  constructor(private readonly update: () => void) {}

  private choose = oneAtATime(async () => {
    if (this.groups.length === 0) {
      const url = router.HTTP_PAYMENT_GETOSTRELCHANNELGROUP;
      const reply = await waitHere(rest.getJSON<BankGroup[] | null>({ url, isAwaited: true, error: showError }));
      if (!reply) return;
      // An empty group comes without its list.
      this.groups = (reply.data || []).filter(({ channels }) => channels?.length);
    }
    const layer: Layer = openSheet({
      title: () => t('付款银行'),
      content: () =>
        html`${this.groups.map(
          ({ groupName, channels }) => html`
            <h3 class="card-title">${groupName}</h3>
            ${channels.map((bank) => this.row(bank, () => layer.close()))}`,
        )}`,
    });
  });

  private row(bank: GatewayBank, close: () => void) {
    return pickCell({ key: bank.instCode, name: bank.BankDes, chosen: bank === this.chosen }, () => {
      this.chosen = bank;
      close();
      this.update();
    });
  }

  view() {
    return html`
      <section class="card">
        ${choiceField({ label: t('付款银行'), value: this.chosen?.BankDes ?? '', choose: this.choose })}
      </section>`;
  }
}
