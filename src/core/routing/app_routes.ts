export const AppRoutes = {
  listingEdit: (id: string) => `/listings/${encodeURIComponent(id)}/edit`,
}
