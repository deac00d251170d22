/** The cards beside each other begin at one height: in English, the line on step 3 takes two rows. */
export const FIRST_ROW = '[&:lang(en)]:[--step-head:60px]'
