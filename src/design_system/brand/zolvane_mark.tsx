/** The brand mark, in its own colours in both themes. The icons in `public/` are pictures of this drawing. */
export function ZolvaneMark({ size }: { size: number }) {
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 100 100"
      width={size}
      height={size}
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      className="shrink-0"
    >
      <path d="M50 21 82 50Q80 74 50 97 20 74 18 50Z" fill="#2E5679" stroke="#2E5679" strokeWidth="5" />
      <circle cx="50" cy="52" r="24" fill="#2A4B68" />
      <rect x="70" y="8" width="11.5" height="20" rx="2" fill="#DE8726" />
      <path d="M6 40.5 50 7 94 40.5" stroke="#DE8726" strokeWidth="11" />
      <g fill="#FEFEFE">
        <circle cx="50" cy="50" r="13" />
        <rect x="46" y="58" width="7.5" height="27" rx="3.5" />
        <circle cx="54" cy="68.5" r="2.1" />
        <circle cx="54" cy="73" r="2.1" />
        <circle cx="54" cy="77.5" r="2.1" />
      </g>
      <path d="M49.2 64V81" stroke="#2E5679" strokeWidth="1.6" />
      <path d="M48.2 44.6Q51.8 46.4 53.4 50.4 54.6 53.6 52.6 55H46.4" stroke="#D9822B" strokeWidth="3" />
    </svg>
  )
}
