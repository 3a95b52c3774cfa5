import { until } from '@/core/testing/until';
import { MessageModel } from '@/data/records/message';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { buildWidget, ON_CARD } from '@/widgets/testing/buildWidget';
import { MessagesWidget } from './messagesWidget';
import { messageHTMLCache } from './pageCache';

it('has the covers of the newest messages ready before anybody opens the list', async () => {
  const database = await openTestDatabase();
  const about = {
    templateId: 't',
    subject: 'Tea',
    sender: {},
    cover: {},
    body: {},
    globalize: {},
    when: {},
    ...ON_CARD,
  };
  database.write(() => {
    for (const hour of [10, 12, 11, 13]) {
      MessageModel.create(database, { ...about, id: `at-${hour}`, createdAt: `2026-05-01T${hour}:00:00.000Z` });
    }
  });
  const prepare = jest.spyOn(messageHTMLCache, 'prefetchCover').mockResolvedValue(null);
  const { widget } = await buildWidget(MessagesWidget, { kind: 'message' }, {});
  await widget.activate();
  await until(() => prepare.mock.calls.length > 0);
  expect(prepare.mock.calls.map(([{ id }]) => id)).toEqual(['at-13', 'at-12', 'at-11']);
  await widget.destroy();
});
