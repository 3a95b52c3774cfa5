/**
 * Sells what the page's `data-menu` lists: `sell(drawingOf, noteOf)` fills the page's #menu and follows its #bag.
 * `drawingOf` answers the picture of an item as SVG, `noteOf` what else there is to say of it.
 */
window.sell = (drawingOf, noteOf = () => '') => {
  const menu = JSON.parse(document.body.dataset.menu);
  const byId = (id) => document.getElementById(id);
  const money = (value) => `S$${value.toFixed(2)}`;

  const showBag = ({ bag }) => {
    const items = bag?.items ?? [];
    const count = items.reduce((sum, { quantity = 1 }) => sum + quantity, 0);
    byId('bag').hidden = count === 0;
    byId('count').textContent = `View bag · ${count}`;
    byId('total').textContent = money(bag?.totalPrice ?? 0);
  };

  const add = async ({ dataset }) => {
    const item = menu.find(({ sku }) => sku === dataset.sku);
    const { sku, title, unitPrice, options, bundles, tags } = item;
    const images = [`data:image/svg+xml,${encodeURIComponent(drawingOf(item))}`];
    const wanted = {
      sku,
      productId: sku,
      variantId: sku,
      title,
      unitPrice,
      quantity: 1,
      options,
      bundles,
      images,
      tags,
    };
    byId('news').textContent = '';
    try {
      showBag(await window.$orvik.do('bag.additems', { items: [wanted] }));
    } catch {
      byId('news').textContent = `${title} was not added.`;
    }
  };

  const lineOf = (item) => {
    const { sku, title, unitPrice } = item;
    const picture = drawingOf(item).replace('<svg ', '<svg aria-hidden="true" ');
    const note = noteOf(item) && `<p class="quiet-text">${noteOf(item)}</p>`;
    const words = `<div><h2>${title}</h2>${note}<p class="number">${money(unitPrice)}</p></div>`;
    return `<li>${picture}${words}<button type="button" class="add" data-sku="${sku}" aria-label="Add ${title}">+</button></li>`;
  };

  byId('menu').innerHTML = menu.map(lineOf).join('');
  byId('menu').onclick = ({ target }) => target.matches('.add') && add(target);
  byId('bag').onclick = () => window.$orvik.do('bag.open');
  window.$orvik.on('bag.changed', showBag);
  window.$orvik.do('init').catch(() => undefined);
  window.$orvik.do('context.bag').then(showBag, () => undefined);
};
