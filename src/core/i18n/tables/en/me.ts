export const me = {
  editName: 'Edit name',
};
