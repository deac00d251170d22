/**
 * Holds the product's name and the scheme of its links.
 */
export const PRODUCT_NAME = 'Quorvane Tools'
export const LINK_SCHEME = 'quorvane-tools'
