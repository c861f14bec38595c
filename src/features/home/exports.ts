export { filingOverviewProvider } from './data/filing_overview_provider'
export { prepareHome } from './data/home_providers'
