/**
 * What a tenant can switch on, by the code under which the server knows it. One that is missing is off.
 * Those with a text choose between several ways.
 */
export interface TenantOptions {
  // Prices and stock
  /** Shown where a product has no price: "价格面议". */
  PRODUCTPRICESHOW: string;
  /** Products stand in lists without their price. */
  PRODUCTNOTSHOWPRICE: boolean;
  /** The price before promotions stands struck through beside the present one. */
  SHOWPRODUCTORIGINALPRICE: boolean;
  SHOWDISCOUNT: boolean;
  /** Dealers see "***" for what an order's goods, promotions and rebates amount to. */
  DISPLAYPRICE: boolean;
  /** Only what is in stock can be ordered. */
  ORDERINVENTORYCHECK: boolean;
  /** How stock is shown; "NONE" hides it. */
  INVENTORYDISPLAY: string;

  // Products
  /** Quantities can be entered in a second unit. */
  OPENAUXUNIT: boolean;
  /** "productsku": each SKU has a conversion rate of its own. */
  AUXUNITCONVERSIONRATE: string;
  OPENPRESALE: boolean;
  /** The chooser shows groups of specifications as tabs. */
  SKUSHOWMETHOD: boolean;
  SHOWPRODUCTSKUIMAGE: boolean;
  /** A product with a single SKU goes into the cart with one tap. */
  QUICKADDCARTWITHSIGNSKU: boolean;

  // Quick order
  SHOWQUICKCART: boolean;
  /** One block for each SKU instead of one for each product. */
  QUICKORDERISMERGESKUINFO: boolean;
  QUICKORDERISSHOWBIZ: boolean;
  QUICKORDERISSHOWIMG: boolean;
  QUICKORDERISSHOWINVENTORY: boolean;
  QUICKORDERISSHOWPRICE: boolean;
  QUICKORDERISSHOWPRODUCTCODE: boolean;
  QUICKORDERISSHOWSKUCODE: boolean;
  QUICKORDERISSHOWSKUDESC: boolean;

  // Writing orders
  /** Dealers see all their suppliers together, not one at a time. */
  ORDERSHOWWAY: boolean;
  /** Dealers may change prices. */
  ORDERAGENTMODIFYPRICE: boolean;
  HIDEPORDERROMOTION: boolean;
  /** Managers may add gifts. */
  USERSELECTGIVEAWAY: boolean;
  /** What is taken out of an order goes back into the cart. */
  PRODUCTRETURNSHOPPINGCART: boolean;
  /** Each line names its warehouse. */
  OPENSTOCK: boolean;
  /** Dealers may choose it, too. */
  USERSELECTSTOCK: boolean;
  SETTINGTRANSACTIONTYPES: boolean;
  /** Lines say when they are expected to be sent. */
  PRODUCTREADYDATE: boolean;
  SHOWHOPERERECEIVEDATE: boolean;
  /** Managers may change an order's date. */
  MODIFYORDERDATE: boolean;
  /** How sales organisations are shown; "NONE" hides them. */
  SHOWAGENTORG: string;
  AGENTMAINTAIN: boolean;
  OPENFREIGHT: boolean;
  OPENCOUPONS: boolean;
  /** Customers are members of a shop system outside, with points and coupons. */
  AGENTSYNCWMB: boolean;
  /** What a direct customer's points are for: "USEORDER", "CHANGEREBATE" or "BOTH". */
  OPENDIRECTRELATIONMEMBER: string;
  OPENINDIRECTRELATIONMEMBER: boolean;
  SERVICETERMS: boolean;

  // Handling orders
  /** An order can be paid only after it has been confirmed. */
  ORDERPAYFORCONFIRM: boolean;
  /** The server may ask about prices when an order is confirmed. */
  ORDERPRICECHECK: boolean;
  ORDERLISTDEFAULTDISPLAY: boolean;
  /** Filters reach back to 2014 instead of 2018. */
  SHOWHISTORYDATA: boolean;
  MOBILEORDERSIMPLEOPERATION: boolean;
  BATCHDELIVERY: boolean;
  /** Who has no account may sign for a delivery. */
  EXTERNALSCANRECEIVE: boolean;
  /** Returns may name no delivery. */
  SHOWSALERETURNNONESOURCE: boolean;
  ELEINVOICE: boolean;
  ALLOWMODIFYINVOICE: boolean;

  // Customers and money
  /** Managers are warned of customers without credit: always, or at the step that the text names. */
  CREDITWORTHREMIND: boolean | string;
  /** What is shown of a customer's channel properties: "EDIT", "ONLYSHOW" or "NOTSHOW". */
  IDENTIFYAGENTPUBPROPERTYS: string;
  STARTREBATESOURCE: boolean;
  REQUIREDEBATESOURCE: boolean;
  /** "LOW", "MEDIUM" or "HIGH". */
  PASSWORDLEVEL: string;
}

/** What is switched on for a single business unit. */
export interface UnitOptions
  extends Pick<
    TenantOptions,
    'AGENTSYNCWMB' | 'CREDITWORTHREMIND' | 'MOBILEORDERSIMPLEOPERATION' | 'OPENFREIGHT' | 'ORDERPAYFORCONFIRM'
  > {
  /** An order that has to be paid first leads to its payment. */
  ENTERPAYMENT: boolean;
  /** Managers may not change prices. */
  FORBIDCORPMODIFYORDERPRICE: boolean;
  /** Payments need a picture or a file as proof. */
  PAYMENTACCESSORYEXIST: boolean;
  /** Dealers sign for deliveries with a receiving note. */
  RECEIVINGNOTE: boolean;
  REPLACERECEIPTCONFIRMATION: boolean;
}
