/** What an organisation of the supplier does, as its records and the addresses of their lists have it. */
export const orgFunction = { sales: 2, stock: 8, finance: 16 } as const;
