// Fetched by itself once the first screen stands. What several parts of the app import lies in one file, and since this is
// one more of them, that file comes along: the first tap finds it.
import './page-files'
