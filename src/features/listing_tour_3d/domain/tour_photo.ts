const UPLOADED = /^\/media\/uploads\/[0-9A-Za-z]{26}\.(jpe?g|png|webp)$/

/** Whether the path names an uploaded photo: a tour takes no other. */
export const tourPhoto = (path: string): boolean => UPLOADED.test(path)
