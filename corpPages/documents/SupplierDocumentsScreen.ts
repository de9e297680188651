/*
 * Offers the sales organisations to choose from and hands the chosen id to the search as `orgId`,
 * the same way for every document type; without an id it stays undefined.
 */
import { fetchSalesOrganisations } from '../../app/organisations';
import { DocumentListScreen } from '../../services/documents/list/DocumentListScreen';
import type { DocumentType } from '../../services/documents/list/documentType';

/** Documents of the supplier, or of one of his organisations. */
export abstract class SupplierDocumentsScreen extends DocumentListScreen {
  protected readonly period = 'month';

  protected sellersToChoose() {
    return fetchSalesOrganisations();
  }

  protected scopeOf(_: DocumentType, orgId?: number) {
    return { orgId };
  }
}
