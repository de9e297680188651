/*
 * Requests the dashboard's figures for the organisation that is current at the moment of the call.
 * Overview, course and rankings share one quiet POST helper that wraps their condition, whereas
 * the waiting counts come by GET.
 */
import { rest } from '../../app/rest';
import { router } from '../../app/router';
import { session } from '../../app/session';
import type {
  BusinessOverview,
  MonthAndPrice,
  StatisticsCondition,
  TopItem,
  WaitingCounts,
} from '../../records/statistics';

/** The organisation that the manager looks at; nothing where there are none. */
const orgId = () => session.context?.currentOrg?.id;

/** Nobody is told that figures did not come: the screen shows it. */
const ask = <Data>(url: string, condition: StatisticsCondition) =>
  rest.postData<Data | null>({ url, params: { condition }, isRead: true, quiet: true });

export const fetchWaiting = () =>
  rest.getJSON<WaitingCounts | null>({
    url: router.HTTP_ORDER_GETORDERSTATUSCOUNTS,
    params: { orgId: orgId() ?? null },
  });

/**
 * Without an organisation orgId is undefined here; the other requests pass null.
 */
export const fetchOverview = (condition: StatisticsCondition) =>
  ask<BusinessOverview>(router.HTTP_ORDER_GETDELIVERYCOUNT, { ...condition, orgId: orgId() });

/**
 * These keys are also the kinds that fetchCourse accepts, so a new address here widens its
 * parameter type.
 */
const courses = {
  order: router.HTTP_ORDER_GETORDERMONTHANDPRICE,
  delivery: router.HTTP_ORDER_GETDELIVERYMONTHANDPRICE,
};

/**
 * orgId comes after the spread and so replaces one that the condition may carry.
 */
export const fetchCourse = (kind: keyof typeof courses, condition: StatisticsCondition) =>
  ask<MonthAndPrice>(courses[kind], { ...condition, orgId: orgId() ?? null });

export const rankings = {
  product: router.HTTP_ORDER_GETPRODUCTTOP,
  customerOrder: router.HTTP_ORDER_GETORDERSBYAGENTTOP,
  customerDelivery: router.HTTP_ORDER_GETDELIVERYBYAGENTTOP,
  customerMoney: router.HTTP_ORDER_GETPAYSBYAGENTTOP,
};

/**
 * Follows from the table above: a ranking can't be asked for without an address.
 */
export type Ranking = keyof typeof rankings;

/** The best of this month. */
export const fetchTop = (ranking: Ranking) =>
  ask<{ list?: TopItem[] | null }>(rankings[ranking], { timeType: 'MONTH', orgId: orgId() ?? null });
