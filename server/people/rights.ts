/**
 * Turns two blocks of text into lists of right names, one for dealers and one for managers. Spaces
 * and line breaks separate the names alike, so the lines are mere layout, and the order is kept.
 * Without `trim`, the line breaks at both ends of a block would each add an empty name. Some
 * names, such as `agentOrderShow`, stand in both lists, so a name alone doesn't tell whose right
 * it is. Both lists are built once, when the module loads, and every importer shares the same
 * arrays, so they must not be changed in place.
 */
const names = (text: string): string[] => text.trim().split(/\s+/);

/** All that a dealer may be granted. */
export const dealerRights = names(`
  agentProductMenu agentIndex agentBuyProduct
  agentOrderShow agentOrderSubmit agentOrderModify agentOrderDel agentOrderPay
  agentDeliveryList saveReceivingNote invoicePay
  agentRetunListShow agentOrderReturns agentOrderReturnEdit agentOrderReturnDel agentOrderReturnExeute
  agentExpenseOrderList agentExpenseOrderPay
  agentReturnAccountShow agentReturnPayShow agentRefundList agentNewVoucher
`);

/** All that a manager may be granted. */
export const managerRights = names(`
  orderDetail orderStatisticsList deliveryStatisticsList agentOrderRankingList agentDeliveryRankingList
  orderList orderConfirm orderReject orderModify orderReturn orderPay closedOrderDetail openOrderDetail
  agentOrderShow agentOrderDel agentOrderReturns agentBuyProduct agentOrderSubmit insteadOrder
  deliveryOrderList createDeliveryOrder deliveryAuditing deliveryOrderEdit deliveryBackConfirm deliveryOpenInvoice
  invoiceDel invoicePay saveReceivingNote
  returnedPurchaseList returnedPurchaseReject returnedPurchaseConfirm salereturnConfirmBack
  agentOrderReturnEdit agentOrderReturnDel agentOrderReturnExeute
  expenseOrderList expenseOrderAdd expenseOrderModify expenseOrderPay expenseOrderConfirm expenseOrderReject
  expenseOrderDel expenseOrderAbandon
  agentReturnPayShow receivablesDetail receivablesConfrim receivablesDelete receiptReturn receiptAbandon newReceipt editReceipt
  refundList addRefund modifyRefund delRefund refundConfrim refundReturn refundAbandon withdrawalList
  rebateMoney rebateProduct rebateEdit rebateApprove rebateAbandon returnSaleDel payRebateChange goodsRebateChange
  agentList agentEdit agentDel agentLevel agentArea agentIndustry agentCategroy
  potentialAgent potentialAgentApproved potentialAgentEdit
  channelagent merchantmanagement merchantorder merchantretrungoods channeltransaction channeltransactionDel
  commodityList commodityEdit commodityCategory productPulish productPriceShow agnPriceShow agentSalesShow
  inventoryShow measurementUnit stockSetting
`);
