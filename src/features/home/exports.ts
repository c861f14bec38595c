export { filingOverviewProvider } from './data/filing_overview_provider'
