/*
 * Starts a server on the port from the environment, switches on tenant options and options for the
 * company units, and prints the address with the accounts to log in with. The steps run once, in
 * order, and change the world that startServer returned, so the server is already up when the
 * options are set.
 */
import type { TenantOptions } from '../records/options';
import { startServer } from './startServer';

const { url, world } = await startServer({
  port: Number(process.env.PORT),
  settings: {
    runtime: { isShowPrint: true },
    weixinLogin: '/provider/weixinLogin',
    agreements: { terms: '/provider/agreement/terms', privacy: '/provider/agreement/privacy' },
  },
});
// From here on, whatever calls world.report writes to the console.
world.report = console.log;

// What a wholesaler like this one works with.
Object.assign(world.tenant.options, {
  ORDERINVENTORYCHECK: true,
  SHOWPRODUCTORIGINALPRICE: true,
  SHOWPRODUCTSKUIMAGE: true,
  SHOWDISCOUNT: true,
  OPENAUXUNIT: true,
  OPENPRESALE: true,
  SHOWQUICKCART: true,
  QUICKORDERISSHOWIMG: true,
  QUICKORDERISSHOWINVENTORY: true,
  QUICKORDERISSHOWPRICE: true,
  QUICKORDERISSHOWSKUDESC: true,
  PRODUCTRETURNSHOPPINGCART: true,
  USERSELECTGIVEAWAY: true,
  OPENSTOCK: true,
  SETTINGTRANSACTIONTYPES: true,
  SHOWHOPERERECEIVEDATE: true,
  MODIFYORDERDATE: true,
  SHOWHISTORYDATA: true,
  SHOWSALERETURNNONESOURCE: true,
  EXTERNALSCANRECEIVE: true,
  ELEINVOICE: true,
  ALLOWMODIFYINVOICE: true,
  OPENCOUPONS: true,
  AGENTSYNCWMB: true,
  OPENDIRECTRELATIONMEMBER: 'BOTH',
  STARTREBATESOURCE: true,
  IDENTIFYAGENTPUBPROPERTYS: 'EDIT',
} satisfies Partial<TenantOptions>);
// Each unit gets an object of its own, so a later change to one leaves the others alone. Options
// that a unit had before are replaced as a whole, whereas those of the tenant above are merged.
for (const { bizId } of world.company.companies.flatMap(({ units }) => units)) {
  world.tenant.unitOptions[bizId] = {
    OPENFREIGHT: true,
    ENTERPAYMENT: true,
    RECEIVINGNOTE: true,
    CREDITWORTHREMIND: 'ORDERCONTROL',
    AGENTSYNCWMB: true,
  };
}

/**
 * Accounts without an about text exist too, but aren't printed.
 */
const logins = world.accounts.filter(({ about }) => about);
// Names are padded to nine characters to line up the passwords; a longer name pushes its row to
// the right.
console.log(`
  ${url}

${logins.map(({ user, password, about }) => `  ${user.cUserName?.padEnd(9)} ${password}  ${about}`).join('\n')}

  Other ways in:
  /?host=app (or pos, weixin, qel)                    as inside the app or a chat app
  /?comKey=yuanhe                                     as a visitor of the supplier
  /tplogin?appkey=partner&sign=signed&userkey=dealer  from a partner’s site
  /qellogin?code=dealer                               from the Qel host
  /?token=dealer&siteheader=1                         from a WeChat site
  /?zpk_access_token=identity                         from the identity service
  /?_redirect=join&alias=yuanhe                       to apply as the supplier’s customer
  /?_redirect=regist                                  to register a company
  /?source=1&veskToken=member&mobile=13900000000      as a member who has yet to join
`);
