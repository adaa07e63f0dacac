/** Tells the app's page that shows this one in a web view. In a browser of its own nobody hears it. */
export function tellApp(data: { action: string; [field: string]: unknown }): void {
  if (parent !== window) parent.postMessage({ data }, '*')
}
