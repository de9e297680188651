import { startServer } from './startServer';

const { url, world } = await startServer({ port: Number(process.env.PORT || 8080) });
world.report = console.log;

const logins = world.accounts.filter(({ about }) => about);
console.log(`
  ${url}

${logins.map(({ user, password, about }) => `  ${user.cUserName?.padEnd(9)} ${password}  ${about}`).join('\n')}

  Other ways in:
  /?host=app (or weixin, qel)                         as inside the app or a chat app
  /?comKey=yuanhe                                     as a visitor of the supplier
  /tplogin?appkey=partner&sign=signed&userkey=dealer  from a partner’s site
  /qellogin?code=dealer                               from the Qel host
  /?token=dealer&siteheader=1                         from a WeChat site
  /?zpk_access_token=identity                         from the identity service
  /?source=1&veskToken=member&mobile=13900000000      as a member who has yet to join
`);
