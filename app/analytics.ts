import { rest } from './rest';
import { format, router } from './router';
import { session } from './session';
import { settings } from './settings';

/** The usage-analytics client, on pages that carry one. */
interface AnalyticsClient {
  init(settings: { appKey: string; uploadUrl: string }): void;
  alias(userId: string): void;
  setProfile(properties: Record<string, unknown>): void;
  registerSuperProperties(properties: Record<string, unknown>): void;
  track(event: string): void;
}

declare global {
  interface Window {
    usageAnalytics?: AnalyticsClient;
  }
}

interface Profile {
  tenantId: string;
  corpInfo?: { name: string };
  userInfo?: { userName: string };
}

export function startAnalytics(): void {
  const { analytics, runtime } = settings;
  if (!analytics) return;
  const appKey = runtime.serverType === 'FORMAL' ? analytics.productionKey : analytics.testKey;
  window.usageAnalytics?.init({ appKey, uploadUrl: analytics.uploadUrl });
}

export async function reportLogin(): Promise<void> {
  const client = window.usageAnalytics;
  const { context } = session;
  if (!client || !context) return;
  const reply = await rest.getJSON<Profile>({ url: format(router.HTTP_AGENT_YIGUANANS, context.userId) });
  if (!reply?.data) return;
  const { tenantId, corpInfo, userInfo } = reply.data;
  const userId = String(context.userId);
  const properties = {
    tenant_id: tenantId,
    company: corpInfo?.name,
    user_id: userId,
    user_name: userInfo?.userName,
    product_id: 'Dovrik',
    product_name: 'Dovrik',
    terminal: context.isAgent ? 'orderAPP_0' : 'manageAPP_1',
  };
  client.alias(userId);
  client.setProfile(properties);
  client.registerSuperProperties(properties);
  client.track('login_in');
}
