/** The Firebase project of this build (see `.env`); null when it has none. */
export const firebaseOptions = import.meta.env.VITE_FIREBASE_APP_ID
  ? {
      appId: import.meta.env.VITE_FIREBASE_APP_ID as string,
      apiKey: import.meta.env.VITE_FIREBASE_API_KEY as string,
      projectId: import.meta.env.VITE_FIREBASE_PROJECT_ID as string,
      messagingSenderId: import.meta.env.VITE_FIREBASE_SENDER_ID as string,
    }
  : null
