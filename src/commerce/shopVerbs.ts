import type { VerbDescriptor } from '@/actions/command/tables/verbTable';

const CATEGORY = { name: 'category', type: 'text', label: 'Category' } as const;
const CATEGORY_ID = { name: 'categoryId', type: 'text', label: 'Category ID' } as const;
const FILTERS = { name: 'filters', type: 'text', label: 'Filters (JSON)' } as const;
const PRODUCT = { name: 'productId', type: 'text', label: 'Product ID' } as const;
const VARIANT = { name: 'variantId', type: 'text', label: 'Variant ID' } as const;
const BRAND = { name: 'brandId', type: 'text', label: 'Brand ID' } as const;

export const verbs: readonly VerbDescriptor[] = [
  {
    action: 'browse',
    description: 'Browse products with category and filtering',
    validation: { context: ['card'] },
    fields: [CATEGORY, CATEGORY_ID, FILTERS],
  },
  {
    action: 'search',
    description: 'Search products with text and filters',
    validation: { oneOf: [['query', 'filters']] },
    fields: [{ name: 'query', type: 'text', label: 'Search Query' }, FILTERS],
  },
  {
    action: 'filter',
    description: 'Apply filters to product listings',
    validation: { data: ['filters'] },
    fields: [{ ...FILTERS, required: true }],
  },
  {
    action: 'category',
    description: 'Navigate to product category',
    validation: { oneOf: [['categoryId', 'category']] },
    fields: [CATEGORY_ID, CATEGORY],
  },
  {
    action: 'product',
    description: 'View product details',
    validation: { oneOf: [['productId', 'variantId']] },
    fields: [PRODUCT, VARIANT],
  },
  {
    action: 'variant',
    description: 'Select product variant',
    validation: { strings: ['variantId'] },
    fields: [{ ...VARIANT, required: true }],
  },
  {
    action: 'inventory',
    description: 'Check product inventory',
    validation: { oneOf: [['variantId', 'productId']] },
    fields: [VARIANT, PRODUCT],
  },
  {
    action: 'pricing',
    description: 'Get product pricing information',
    validation: { oneOf: [['variantId', 'productId']] },
    fields: [VARIANT, PRODUCT],
  },
  {
    action: 'likebrand',
    description: 'Like/favorite a brand',
    validation: { strings: ['brandId'] },
    fields: [
      { ...BRAND, required: true },
      { name: 'like', type: 'boolean', label: 'Like Status' },
    ],
  },
  {
    action: 'brand',
    description: 'View brand details',
    validation: { strings: ['brandId'] },
    fields: [{ ...BRAND, required: true }],
  },
  {
    action: 'products',
    description: 'View products for brand/merchant',
    validation: { oneOf: [['brandId', 'merchantId', 'categoryId']] },
    fields: [BRAND, { name: 'merchantId', type: 'text', label: 'Merchant ID' }, CATEGORY_ID],
  },
];
