/** The paths of the app's origin that are not its pages: the API, files and the agents' public pages. */
export const SERVER_PATH = /^\/(v1\/|media\/|agent\/|video-library\/[^/?]+\.)/
