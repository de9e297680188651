/*
 * Says how to open the pages of the client: a table from page path to the login, the record handed
 * over and what has to happen on the server first. The constants above it are the records handed
 * to pages, many built from seeded articles, with long names and large amounts among them. The
 * small functions that take a client are the steps for before and need a running server. The rest
 * is fixed when the module loads, except for queries written as functions, which read the world
 * they are given.
 */
import { router } from '../app/router';
import type { Envelope } from '../records/envelope';
import type { ReceivingNote } from '../records/receivingNote';
import { sample } from '../server/goods/catalogueSeed';
import type { testClient } from '../server/testClient';
import type { World } from '../server/world';

/**
 * Taken from the return type of testClient, so the steps below follow its signature without a
 * second declaration. The import is type-only and vanishes at runtime: loading this table doesn't
 * load the server's test client.
 */
type TestClient = ReturnType<typeof testClient>;

/**
 * Only user is required. A query given as a function gets the world, so an entry can point at a
 * record by its place instead of repeating its contents: pages/addr-new hands over addresses[1],
 * the second address. before returns a promise, so it has to be awaited before the page is opened.
 */
export interface Visit {
  /** Who opens the page: a login of the stand-in server, such as "dealer" or "manager". */
  user: string;
  /** The record to open it with: what follows "?" in its address, or an object to hand over. */
  query?: string | object | ((world: World) => string | object);
  /** What must have happened before, asked of the server in his name. */
  before?: (client: TestClient) => Promise<Envelope>;
  /** All that matters shows without an answer from the server, so there is nothing to load again. */
  needsNoAnswer?: boolean;
}

/**
 * The one order line that pages/addRemarks gets, inside orderInfo. It has a cMemo already, so the
 * page is given an existing remark and not a blank line.
 */
const line = { cProductName: '九垣典藏大师级酱香型白酒三十年陈酿', iSKUId: 1, idKey: 'a', cMemo: '外箱请贴门店编号' };
/**
 * An attachment that four pages get: pages/enclosureList, pages/enclosureListModify and
 * pages/attachmentManage as papers, and corpPages/uploadEnclosure as files. A change of its fields
 * is therefore a change for all four. cUrl is a path without a host.
 */
const paper = {
  cOriginalName: '2026年度经销合作协议及补充条款（双方盖章版）.pdf',
  cFileSize: 2048,
  cUrl: '/file/1.pdf',
};

/** A long name with a large amount, every promotion at once, two SKUs of a product, and a weight. */
const goods = [
  [sample.longName, 1234],
  [sample.manyPromotions, 6],
  [sample.oneSpec, 12],
  [sample.oneSpec, 24, 1],
  [sample.byWeight, 2.5],
] as const;
/**
 * Turns the short rows above into the lines that the server is sent. The third entry of a row is
 * the position of the SKU and falls back to 0, so [sample.oneSpec, 24, 1] becomes 24 of that
 * product's second SKU, next to 12 of its first, both with the same bizProductId. A position the
 * product doesn't have throws a TypeError when the module loads. Quantities needn't be whole:
 * byWeight asks for 2.5.
 */
const items = goods.map(([{ lsProductSkus, bizId, bizProductId, saleOrgId }, iQuantity, sku = 0]) => ({
  iSKUId: lsProductSkus[sku]!.id,
  iQuantity,
  bizId,
  bizProductId,
  saleOrgId,
}));
/**
 * Has an order generated from the five items. pages/editOrderDetail is opened without a query, so
 * this step is all that its entry sets up for it.
 */
const order = (client: TestClient) => client.post(router.HTTP_ORDER_GENERATEORDER, { items });
/**
 * Puts the same five items in the cart, for pages/scart. A row added to goods therefore reaches
 * both the order and the cart.
 */
const fillCart = (client: TestClient) => client.post(router.HTTP_SHOPPINGCART_ADD, { items });
/**
 * Leaves a memo on order XSDD-2001-0004, the one that pages/addMessage and pages/allMessage name
 * in their queries. pages/addMessage also asks for iMemoId=1, so a different order number here
 * would leave the queries pointing elsewhere.
 */
const addMemo = (client: TestClient) =>
  client.post(router.HTTP_ORDER_ADDORDERMEMO, {
    cOrderNo: 'XSDD-2001-0004',
    cRemark: '请在周五之前送到，仓库周末不收货',
  });
/**
 * Signs for delivery FHDD-2001-0003 in two requests that can't change places: the note that is
 * saved is the one the server has just offered, with one quantity altered. pages/signInInfo runs
 * this step before it opens QSD-2001-0001.
 */
const signForDelivery = async (client: TestClient) => {
  const { data } = await client.get<ReceivingNote>(router.HTTP_SIGNIN_GETNEWRECEIVE, { deliveryNo: 'FHDD-2001-0003' });
  const [juice, ...others] = data.receivingNoteDetails;
  // Only the first line is changed, to 118 received; the others go back as they came. Spreading
  // makes new objects, so the fetched data stays untouched. For a note without lines juice would
  // be undefined, and a line with nothing but receiveQuantity would be sent.
  const lines = [{ ...juice!, receiveQuantity: 118 }, ...others];
  return client.post(router.HTTP_SIGNIN_SAVE, { receivingNote: { ...data, receivingNoteDetails: lines } });
};
/**
 * One coupon that pages/coupons gets twice, under usable and under disable, so both lists are
 * given the same long title, scope and seven-digit amount. reduceAmount is a figure of its own and
 * isn't derived from the 800 in the title.
 */
const coupon = {
  sn: 'YHQ-0005',
  title: '元旦春节双节备货酒水饮料休闲食品满20000减800元',
  type: 1,
  startAmount: 20000,
  reduceAmount: 1234567.89,
  scopeType: 2,
  scopeName: '休闲食品、酒水饮料及粮油调味全部商品',
  effectDate: '2026-12-01 00:00:00',
  expDate: '2027-01-31 23:59:59',
};
const parts = [sample.withGift, sample.fixedPrice].map((oProduct) => ({ oProduct, consumerSpending: 12345 }));
/**
 * pages/combinePromotion gets this in its data list, along with id: 612. The id here has to equal
 * that one, or the page would be pointed at a combination that the list doesn't contain.
 */
const combination = {
  id: 612,
  products: parts,
  gifts: [{ iGiveawayNum: 1, lsGiveaways: [{ oProduct: sample.plain }] }],
};
/**
 * A promotion with its giveaways, five levels deep: the promotion, its product groups, their
 * steps, the giveaway groups of a step, and the giveaways. The lists on the way hold one entry
 * each; the last holds two that differ in kind, one with hasSpecs and an oSku that describes the
 * variant, and one marked bOriginal that has neither. The amounts are long, up to 1234567.89.
 */
const earned = {
  index: 1,
  cApportionType: 'GIVEAWAY',
  cApportionName: '九垣典藏大师级酱香型白酒三十年陈酿年终满额回馈',
  iPreType: 3,
  bCanChangeGiveaway: true,
  cPromotionType: 'SINGLEPRODUCT',
  iGiveawayRule: 1,
  bCalcWithNum: false,
  pEndDate: '2099-12-31 23:59:59',
  lsPreProGroups: [
    {
      oProduct: sample.longName,
      iTotalMoney: 1234567.89,
      lsGiveawaySteps: [
        {
          iQuantity: 1000000,
          lsGiveawayGroups: [
            {
              iGiveawayType: 3,
              iGiveawayMoney: 120000,
              lsGiveaways: [
                {
                  iProductId: 1,
                  iSkuId: 1,
                  iQuantity: 1234,
                  fSalePrice: 1288,
                  hasSpecs: true,
                  oProduct: sample.longName,
                  oSku: { cCode: 'SP00033-01', cSpecDescription: '口味:蜂蜜黄油;规格:尊享装;包装:铁盒' },
                },
                { iProductId: 2, iSkuId: 2, iQuantity: 24, bOriginal: true, oProduct: sample.longName },
              ],
            },
          ],
        },
      ],
    },
  ],
};
/**
 * An order with no lines but two promotions, for pages/fareGift. The second is a shallow copy of
 * earned: it differs in index and cApportionName and shares the very same lsPreProGroups, so
 * altering a giveaway in earned alters it in both.
 */
const gifts = {
  oOrderDetails: [],
  oOrderDetailGroups: [earned, { ...earned, index: 2, cApportionName: '坚果炒货买赠' }],
};

/**
 * Markup with a paragraph and a picture, for corpPages/addDescribe, which gets it through
 * encodeURIComponent: an opening angle bracket travels as %3C. corpPages/productDescription has
 * its own, shorter markup and gets it unencoded.
 */
const description = '<p>产地直采，批次可查。</p><img src="/pictures/product-1-2.svg"/>';

/** An order that uses the first of its customer's rebates. */
const rebateQuery = ({ orders, rebates }: World) => ({
  orderInfo: orders.find(({ cOrderNo }) => cOrderNo === 'XSDD-2001-0004'),
  selectItems: { resultArray: [{ ...rebates[0], fOrderRebateMoney: 123.45 }] },
  rebateControl: {},
});

/** Every page of the client, with who opens it and with which record. tests/everyPage.test.ts visits them all. */
export const pages: Record<string, Visit> = {
  'corpPages/adUnits': { user: 'manager', query: 'action=view&id=1' },
  'corpPages/stockList': { user: 'manager' },
  'corpPages/stockManage': { user: 'platform', query: 'id=604' },
  'corpPages/unitsDetail': { user: 'manager', query: 'id=1' },
  'corpPages/warehouseList': { user: 'manager', query: `pid=${sample.plain.id}` },
  'corpPages/warehouseSetting': {
    user: 'manager',
    query: {
      warehouseList: [{ iStockId: 601, oStock: { cName: '杭州下沙中心仓' }, iInventory: 1234, iUsedInventory: 34 }],
    },
    needsNoAnswer: true,
  },
  'corpPages/unitsList': { user: 'manager' },
  'corpPages/channelProduct': { user: 'platform' },
  'corpPages/commoditySKU': { user: 'manager', query: { productInfo: sample.threeSpecs }, needsNoAnswer: true },
  'corpPages/bankInfo': { user: 'manager' },
  'corpPages/companyInfo': { user: 'manager' },
  'corpPages/addCommodity': { user: 'platform', needsNoAnswer: true },
  'corpPages/addDescribe': {
    user: 'manager',
    query: { content: encodeURIComponent(description) },
    needsNoAnswer: true,
  },
  'corpPages/channelAgentRelation': { user: 'platform' },
  'corpPages/channelCustomer': { user: 'platform' },
  'corpPages/channelCustomerDetail': { user: 'platform', query: 'id=2101' },
  'corpPages/channelIndex': { user: 'platform', needsNoAnswer: true },
  'corpPages/channelOrder': { user: 'platform' },
  'corpPages/editAgentRelation': { user: 'platform', query: 'isNew=true', needsNoAnswer: true },
  'corpPages/customer': { user: 'manager' },
  'corpPages/editReturnOrder': { user: 'manager', query: 'cSaleReturnNo=THD-2001-0005' },
  'corpPages/electronicInvoice': {
    user: 'manager',
    query: {
      cOrderNo: 'XSDD-2001-0002',
      cDeliveryNo: 'FHDD-2001-0003',
      delivery: { agentEmail: 'zhouyutong@baiweiyuan-fushi.example.com', fPayMoney: 1234567.89 },
    },
  },
  'corpPages/customerDetail': { user: 'manager', query: 'id=20010&isDirect=true' },
  'corpPages/newDeliverOrder': { user: 'manager', query: 'orderNo=XSDD-2001-0003' },
  'corpPages/productDescription': { user: 'manager', query: { description: '<p>产地直采，批次可查。</p>' } },
  'corpPages/productDetailManage': {
    user: 'manager',
    query: `pid=${sample.longName.id}&bizid=${sample.longName.bizProductId}`,
  },
  'corpPages/productImgList': { user: 'manager', query: { imgList: [{}, ...sample.plain.lsAlbums!] } },
  'corpPages/productManage': { user: 'manager' },
  'corpPages/indexManage': { user: 'manager' },
  'corpPages/newAgentOptions': { user: 'manager', query: 'type=agentLevel' },
  'corpPages/orderRanking': { user: 'manager', query: { type: 'customer', menu: 'customerOrder', orgId: null } },
  'corpPages/orderListManage': { user: 'manager' },
  'corpPages/receipt': { user: 'manager' },
  'corpPages/searchWarehouse': { user: 'manager' },
  'corpPages/selectAddress': { user: 'manager' },
  'corpPages/selectClients': { user: 'manager' },
  'corpPages/selectSalesman': { user: 'manager' },
  'corpPages/tree': { user: 'manager', query: 'type=agentType' },
  'corpPages/rebateChange': { user: 'manager', query: 'cRebateNo=FL-2001-8004' },
  'corpPages/rebateModify': { user: 'manager', query: 'cRebateNo=FL-2001-8007' },
  'corpPages/refundOrderModify': {
    user: 'platform',
    // Takes the last voucher of the world, so its number needn't be known here. With no vouchers
    // at all, at(-1) gives undefined and reading cPayNo throws, so no query comes about.
    query: ({ payments }) => `cPayNo=${payments.vouchers.at(-1)!.cPayNo}`,
  },
  'corpPages/withdrawalOrderInfo': { user: 'manager', query: 'oid=TX-2001-0004' },
  'corpPages/treeCommodityAdd': { user: 'manager', query: 'action=view&id=3&pid=2&pName=白酒' },
  'corpPages/treeCommodityDetail': { user: 'manager', query: 'id=3' },
  'corpPages/treeCommodityList': { user: 'manager' },
  'corpPages/uploadEnclosure': { user: 'manager', query: { files: [paper] }, needsNoAnswer: true },
  'corpPages/uploadPic': { user: 'manager', query: { files: sample.longName.lsAlbums }, needsNoAnswer: true },
  'pages/aboutDovrik': { user: 'dealer', needsNoAnswer: true },
  'pages/accountSafety': { user: 'dealer', needsNoAnswer: true },
  'pages/addLogisticsInfo': {
    user: 'manager',
    query: {
      type: 'delivery',
      bizId: 11,
      orderDetail: { cDeliveryNo: 'FHDD-2001-0003', cLogisticWayName: '浙东快运' },
    },
  },
  'pages/addMessage': { user: 'dealer', query: 'type=revise&cOrderNo=XSDD-2001-0004&iMemoId=1', before: addMemo },
  'pages/addRemarks': { user: 'dealer', query: { orderInfo: { oOrderDetails: [line] } } },
  'pages/addressEdit': { user: 'dealer', query: { address: { cReceiver: '陈美玲' }, countryCode: 1 } },
  'pages/allMessage': { user: 'dealer', query: 'cOrderNo=XSDD-2001-0004', before: addMemo },
  'pages/addr-new': { user: 'dealer', query: ({ addresses }) => addresses[1]! },
  'pages/addrList': { user: 'dealer', query: 'source=order' },
  // What it shows has come with the login.
  'pages/applicationCenter': { user: 'dealer', needsNoAnswer: true },
  'pages/attachmentManage': { user: 'dealer', query: { papers: [paper], orderType: 'order' } },
  'pages/bankInfor': { user: 'dealer' },
  'pages/bankNew': { user: 'dealer', query: 'id=1' },
  'pages/baseInfo': {
    user: 'dealer',
    query: { agentName: '绍兴市柯桥区百味源副食商行', dOrderCreateDate: '--', isShowHopeReceiveDate: true },
  },
  'pages/bill': { user: 'dealer' },
  'pages/brandPromotion': { user: 'dealer', query: 'ids=601,609,610&title=年中囤货' },
  'pages/broadCast': { user: 'dealer', needsNoAnswer: true },
  'pages/category': { user: 'dealer' },
  'pages/changeEmail': { user: 'dealer', query: 'valid=false' },
  'pages/changePhone': { user: 'dealer' },
  'pages/changePwd': { user: 'dealer' },
  'pages/chooseClient': { user: 'manager', query: 'click=true' },
  'pages/clientInfor': { user: 'dealer' },
  'pages/combineEdit': {
    user: 'dealer',
    query: {
      details: [
        { iSKUId: sample.twoSpecs.lsProductSkus[0]!.id, iQuantity: 12, iComPreGroupId: 502, iGroupQuantity: 1 },
      ],
    },
  },
  'pages/combineList': { user: 'dealer', query: `id=${sample.plain.id}&bizId=${sample.plain.bizId}` },
  'pages/combinePromotion': { user: 'dealer', query: { data: [combination], id: 612 } },
  'pages/commodtyList': { user: 'dealer', query: { isOrder: true } },
  'pages/contacts': { user: 'dealer' },
  'pages/contactServe': { user: 'dealer' },
  'pages/contactsNew': { user: 'dealer', query: ({ contacts }) => ({ id: contacts.customers[0]!.id }) },
  'pages/coupons': { user: 'dealer', query: { coupons: { usable: [coupon], disable: [coupon] } } },
  'pages/defineJoin': { user: 'dealer', query: 'alias=yuanhe' },
  'pages/dataStatistics': { user: 'chain' },
  'pages/deliveryInfo': { user: 'manager', query: 'oid=FHDD-2001-0001' },
  'pages/deliveryList': { user: 'dealer', query: 'cOrderNo=XSDD-2001-0001' },
  'pages/editOrderDetail': { user: 'dealer', before: order },
  'pages/editPotentialAgent': { user: 'manager', query: 'id=1' },
  'pages/enclosureList': { user: 'dealer', query: { papers: [paper] } },
  'pages/enclosureListModify': { user: 'dealer', query: { papers: [paper], orderType: 'order' } },
  'pages/expenseOrder': { user: 'manager', query: 'oid=FYD-2001-0001&fromCorp=true' },
  'pages/fareGift': { user: 'dealer', query: { orderInfo: gifts } },
  // What it showed stays until its successor has arrived.
  'pages/forgetPwd': { user: 'dealer' },
  'pages/fund': { user: 'chain' },
  'pages/helpCenter': { user: 'dealer' },
  'pages/home': { user: 'dealer', needsNoAnswer: true },
  'pages/invoice': { user: 'manager', query: ({ invoiceProfiles }) => ({ invoice: invoiceProfiles[1]! }) },
  'pages/invoiceList': { user: 'dealer', query: 'isSelectModel=true&invoiceId=2001' },
  'pages/join': { user: 'dealer', query: 'alias=yuanhe' },
  'pages/logisticsInfo': {
    user: 'dealer',
    query:
      'billNo=YH20260087311&logisticName=越海冷链物流有限公司&wayId=801&phone=13967500182&name=裘建军&cartNum=浙D·7K386',
  },
  'pages/messageCenter': { user: 'dealer' },
  'pages/myCoupons': { user: 'dealer' },
  'pages/newpaybill': { user: 'dealer', query: 'orderNo=XSDD-2001-0004&bizId=11&orgId=110' },
  'pages/payment': { user: 'manager', query: { settlementuid: 1 } },
  'pages/paymentList': { user: 'manager', query: { order: { cOrderNo: 'XSDD-2001-0001' } } },
  'pages/paymentRecord': {
    user: 'dealer',
    query: {
      expenseOrder: { expenseOrderNo: 'FYD-2001-0001', price: 1234567.89, confirmPrice: 300, unConfirmPrice: 1000000 },
    },
  },
  'pages/PaymentOrderList': { user: 'dealer', query: 'agentId=2001&salePrice=1052&isMove=&orderNo=XSDD-2001-0004' },
  'pages/productDetail': { user: 'dealer', query: `pid=${sample.plain.id}&bizProductId=${sample.plain.bizProductId}` },
  'pages/chooseReturn': { user: 'dealer' },
  'pages/newReturnOrder': { user: 'dealer', query: 'type=add&oid=XSDD-2001-0001' },
  'pages/orderCancelInfo': { user: 'manager', query: 'oid=THD-2001-0004&fromCorp=true' },
  'pages/newPages/brandsList': { user: 'dealer' },
  'pages/noticeDetail': { user: 'dealer', query: 'id=1' },
  'pages/noticeList': { user: 'dealer' },
  'pages/orderDetail': { user: 'manager', query: 'oid=XSDD-2001-0003' },
  'pages/orderStatus': { user: 'dealer', query: 'orderId=XSDD-2001-0002' },
  'pages/orderStatus-invoice': { user: 'dealer', query: 'orderId=XSDD-2001-0002' },
  'pages/ordersList': { user: 'dealer' },
  'pages/promotionDetail': { user: 'dealer', query: 'promotionId=610&promotionName=食用油囤货季' },
  'pages/promotionGroup': { user: 'dealer' },
  'pages/processInfo': {
    user: 'dealer',
    query: { oStatusRecord: [{ cName: '已提交', dCreated: '2026-12-01 09:30:00', oCreater: { cFullName: '周雨桐' } }] },
  },
  'pages/ostrelPayAuth': { user: 'dealer', query: 'payNo=SK-2001-0010&corpCyberBankId=9202', needsNoAnswer: true },
  'pages/ostrelPayBanks': { user: 'dealer', query: 'payNo=SK-2001-0010&corpCyberBankId=9202' },
  'pages/paymentTips': { user: 'dealer', needsNoAnswer: true },
  'pages/orderStatus-pay': { user: 'manager', query: 'cPayNo=SK-2001-0010&fromCorp=true' },
  'pages/products': { user: 'dealer', query: 'dataType=allProduct' },
  'pages/rebate': { user: 'dealer' },
  'pages/rebateOrderInfo': { user: 'manager', query: 'oid=FL-2001-8004' },
  'pages/rebateSelect': { user: 'dealer', query: (world) => rebateQuery(world) },
  'pages/rebateSelectProduct': {
    user: 'dealer',
    // Takes the first rebate that has lsRebateReturnProducts; an empty list would count too, since
    // an empty array is truthy. If there is none, rebateOrder is undefined and nothing throws
    // here.
    query: ({ rebates }) => ({ rebateOrder: rebates.find(({ lsRebateReturnProducts }) => lsRebateReturnProducts) }),
    needsNoAnswer: true,
  },
  'pages/refundOrderInfo': { user: 'manager', query: 'oid=TK-2001-0008' },
  'pages/registerNew': { user: 'dealer' },
  'pages/reviceOrder': { user: 'dealer', query: 'deliveryNo=FHDD-2001-0003' },
  'pages/scart': { user: 'dealer', before: fillCart },
  'pages/scanCodeList': { user: 'dealer' },
  'pages/quickOrder': { user: 'dealer' },
  'pages/selectContacts': { user: 'dealer' },
  'pages/selectStock': { user: 'manager', query: 'iSkuId=10101&iAgentId=2003' },
  'pages/serviceTerms': { user: 'dealer' },
  'pages/selectTpls': {
    user: 'manager',
    // currentTpl comes from the very list that is offered, so the chosen template is one of tpls.
    // With an empty list it is undefined.
    query: ({ printing }) => ({ tpls: printing.templates, currentTpl: printing.templates[0] }),
    needsNoAnswer: true,
  },
  'pages/setTheme': { user: 'dealer', needsNoAnswer: true },
  'pages/signInInfo': { user: 'dealer', query: 'oid=QSD-2001-0001', before: signForDelivery },
  'pages/signInOrders': { user: 'manager', query: 'deliveryNo=FHDD-2001-0003&orgId=110' },
  'pages/smartSelect': { user: 'dealer', query: { serverUrl: router.HTTP_BASE_GETSHIPPINGCHOICESLIST } },
  'pages/statisticPage': { user: 'dealer' },
  'pages/userBaseInfoEdit': { user: 'dealer', query: 'fieldName=qq' },
  'pages/userBaseInfor': { user: 'dealer' },
  'pages/useRecord': { user: 'dealer', query: 'id=80040' },
  'pages/useDefines': { user: 'dealer', query: 'archiveType=1&orderType=order' },
  'pages/wxScan': { user: 'dealer', query: 'comKey=yuanhe', needsNoAnswer: true },
  'pages/validateInfo': { user: 'dealer', query: 'type=1&userId=107&mobile=13800000007' },
  'pages/user': { user: 'dealer' },
  'pages/viewRemarks': { user: 'dealer', query: 'cDeliveryNo=FHDD-2001-0001' },
};

/** Never opened by themselves: another screen hands them live values that can't be written down here. */
export const openedByOthers: string[] = ['pages/product'];
