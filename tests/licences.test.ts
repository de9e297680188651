/*
 * Plays one scenario on three forms that keep pictures of a company's licence. Two pictures are
 * added and saved, the answer to that save is lost, then one picture is exchanged and the form is
 * saved again. Both times the pictures in the test server's world are compared by id and name,
 * since the screen alone can't show a duplicate.
 */
import { expect, test } from 'vitest';
import { router } from '../app/router';
import type { CompanyPicture } from '../records/companyPicture';
import type { World } from '../server/world';
import { answer, current, loseAnswer, open, openClient, tap, toast } from './client';

const DEALER = 2001;

interface Keeper {
  user: string;
  address: string;
  url: string;
  licences: (world: World) => CompanyPicture[] | undefined;
}

test.each<Keeper>([
  {
    user: 'dealer',
    address: 'pages/clientInfor.html',
    url: router.HTTP_AGENT_SAVEAGENTINFO,
    licences: ({ customerRecords }) => customerRecords[DEALER]!.businessLicences,
  },
  {
    user: 'manager',
    address: `corpPages/customerDetail.html?id=${DEALER}0`,
    url: router.HTTP_AGENT_SAVEAGENTINFO,
    // The page is opened with 20010, the dealer's number with a 0 after it, while the record is
    // kept under 2001.
    licences: ({ customerRecords }) => customerRecords[DEALER]!.businessLicences,
  },
  {
    user: 'manager',
    address: 'pages/editPotentialAgent.html?id=2',
    url: router.HTTP_AGENT_SAVEPOTENTIALAGENT,
    licences: ({ joinApplications }) => joinApplications.applicants[1]!.businessLicences,
  },
])(
  'a licence whose answer got lost is stored once, or goes again: $address',
  async ({ user, address, url, licences }) => {
    const { page, world } = await openClient({
      path: '/?host=app',
      user,
      prepare: ({ joinApplications }) => {
        joinApplications.applicants[1]!.potentialAgentDefine = { define4: 'A' };
      },
    });
    const shown = current(page).locator('.photo img');
    const add = async (name: string) => {
      const before = await shown.count();
      await tap(page, '添加营业执照');
      await page.locator('.layer.open').getByText('从相册选择').click();
      await page.getByLabel(`album/${name}`).click();
      await expect.poll(() => shown.count()).toBe(before + 1);
      await page.locator('.busy').waitFor({ state: 'detached' });
    };
    const names = () => licences(world)?.map(({ id, originalName }) => [id, originalName]);
    await open(page, address);
    await current(page).locator('.field').first().waitFor();
    // The applicant's page, whose address contains Potential, takes pictures at once; the other
    // two must be switched to editing first.
    if (!address.includes('Potential')) await tap(page, '编辑');
    await add('licence.jpg');
    await add('receipt.jpg');
    await loseAnswer(page, url);
    await tap(page, '保存');
    await answer(page, '稍后再试');
    const stored = [
      [1, 'licence.jpg'],
      [2, 'receipt.jpg'],
    ];
    expect(names()).toEqual(stored);
    await current(page).locator('.photo-remove').last().click();
    await add('shop-front.jpg');
    await tap(page, '保存');
    await toast(page).getByText('保存').waitFor();
    // Id 1 has stayed, so licence.jpg wasn't stored anew, and shop-front.jpg got 3 instead of the
    // 2 of the removed receipt.
    expect(names()).toEqual([stored[0], [3, 'shop-front.jpg']]);
  },
);
