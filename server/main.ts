import { startServer } from './startServer';

const { url, world } = await startServer({ port: Number(process.env.PORT || 8080) });
world.report = console.log;

const rows = world.accounts.map(({ user, password, about }) => [user.cUserName ?? '', password, about]);
const widths = [0, 1].map((column) => Math.max(...rows.map((row) => row[column]!.length)));
console.log(`\n  ${url}\n`);
for (const row of rows) console.log(`  ${row.map((cell, column) => cell.padEnd(widths[column] ?? 0)).join('  ')}`);
console.log();
