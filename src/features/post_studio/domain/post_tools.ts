export const postMediaTools = [
  { id: 'upload', title: 'آپلود عکس یا ویدیو', description: 'از گالری یا دوربین گوشی، یا فایل‌های رایانه.' },
  {
    id: 'zolvaneVideo',
    title: 'ساخت ویدیو با ابزار زولوان',
    description: 'ویدیو، صدا، پرتره و متن خودتان را روی خط زمان بچینید.',
  },
  {
    id: 'ai',
    title: 'ساخت ویدیو و ویرایش با هوش مصنوعی',
    description: 'ویدیوی معرفی ملک، فرنیچر مجازی، صدای AI و کلون صدا.',
  },
  { id: 'cover', title: 'ساخت کاور یا بنر', description: 'کاور استوری، پست یا قلاب با متن و قالب آماده.' },
] as const

export type PostMediaToolId = (typeof postMediaTools)[number]['id']
