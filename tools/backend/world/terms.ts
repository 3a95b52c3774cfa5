/** What new members agree to. Some brands need a few words for it, others a few screens. */
import { BRANDS, type BrandKey } from './brands';
import type { Brand } from './brands/brand';
import { textPage } from './page';

type Section = readonly [heading: string, ...paragraphs: string[]];

const SHORT: readonly Section[] = [
  [
    'The short version',
    'Your card is yours alone. Points and stamps have no value in money.',
    'We use your data to run the programme, and for nothing else unless you say so.',
    'You can leave at any time, in the app or at the counter.',
  ],
];

const LONG: readonly Section[] = [
  [
    '1. Who may join',
    'Everybody who is old enough to shop here may join. One person, one membership; a family shares its groceries, not its card.',
    'Membership begins when your registration has been confirmed in the app. Until then there are neither points nor prices for members.',
  ],
  [
    '2. Your card',
    'Show the code before you pay. Points for purchases without the card can be added within fourteen days, with the receipt.',
    'If your phone is lost, sign in on another one. Your card, and all that is on it, moves along.',
  ],
  [
    '3. Points, stamps and offers',
    'Points are counted on what you pay after discounts, without delivery and deposits. They last for two years from the last purchase.',
    'An offer can be used once, unless it says otherwise, and not together with others. When the day of its end is over where the shop stands, it has ended.',
    'Returned goods take their points along.',
  ],
  [
    '4. What we know about you',
    'Your name, your number and your date of birth, since the law or a birthday present asks for them; and what you bought with the card.',
    'We keep it for as long as you are a member, and the receipts for as long as the tax office wants them.',
    'You can see all of it, have it corrected and have it deleted. Ask at any counter or write to us.',
  ],
  [
    '5. Who else sees it',
    'Those who send our parcels learn where to. Those who handle payments learn how much. Nobody buys your data from us.',
  ],
  [
    '6. News',
    'We write only to those who asked for it, at most once a week. Every message has a way out at its end, and the way out works.',
  ],
  [
    '7. When something goes wrong',
    'We answer for what we break. For a shop that is closed, a delayed train or a sold-out cake we are sorry, but no more than that.',
    'Talk to us first. Most things can be put right at the counter.',
  ],
  [
    '8. Changes',
    'If these terms change, you will be asked again, thirty days before. Without your yes the membership ends, and what you have collected can be used up for another three months.',
  ],
  [
    '9. Leaving',
    'You can end your membership in the app, at any time and without a reason. We can end it only for a reason, such as cards that are sold or points that were never earned, and we will name it.',
  ],
  ['10. The law', 'The law of the country in which you joined applies, and its courts decide.'],
];

const isBrand = (name: string): name is BrandKey => Object.hasOwn(BRANDS, name);

function sectionsPage(title: string, heading: string, sections: readonly Section[]): string {
  const texts = sections.map(
    ([heading, ...paragraphs]) => `<h2>${heading}</h2>${paragraphs.map((text) => `<p>${text}</p>`).join('')}`,
  );
  return textPage(title, `<main><h1>${heading}</h1>${texts.join('')}</main>`);
}

/** The page of a brand's terms; nothing for a brand that has none. */
export function termsPage(name: string): string | null {
  const brand: Brand | null = isBrand(name) ? BRANDS[name] : null;
  if (!brand?.terms) return null;
  return sectionsPage(`${brand.programme}: terms`, brand.programme, brand.terms === 'long' ? LONG : SHORT);
}

const TERMS_OF_SERVICE: readonly Section[] = [
  [
    '1. What Orvik is',
    'A wallet for your cards. What a card is good for is agreed between you and its brand.',
    'This is the backend of development: its brands are invented, and no money moves.',
  ],
  ['2. Your account', 'It belongs to your number. Whoever has that and the code sent to it can sign in.'],
  ['3. Leaving', 'You can delete your account in the app at any time. Your cards go with it.'],
];

const PRIVACY_POLICY: readonly Section[] = [
  ['1. What we know', 'Your number, what you tell us in your profile, and the cards that you keep here.'],
  ['2. Who else sees it', 'A brand learns what you fill in when you join it, and nothing of your other cards.'],
  ['3. For how long', 'Until you delete it.'],
];

/** The product's own pages, in English alone. */
export function legalPage(name: string): string | null {
  if (name === 'terms') return sectionsPage('Orvik: terms', 'Terms of Service', TERMS_OF_SERVICE);
  return name === 'privacy' ? sectionsPage('Orvik: privacy', 'Privacy Policy', PRIVACY_POLICY) : null;
}
