/** The toolbar of a web page: a browser's buttons, or the answers to what somebody has to agree to. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { links } from '@/platform/links';
import { shareOut } from '@/platform/share';
import { DISMISSED } from '@/platform/share/types';
import { FloatingToolbar } from '@/shared/ui/scrolling/FloatingToolbar';
import { AgreementToolbar } from './AgreementToolbar';
import { BrowserToolbar } from './BrowserToolbar';
import type { BrowserPage } from './types';

const EMITTER = 'BrowserScreen';
const log = logger(EMITTER);

interface PageToolbarProps extends Pick<BrowserPage, 'url' | 'title' | 'toolbar'> {
  readonly canGoBack: boolean;
  readonly isScrollable: boolean;
  /** What somebody is asked to agree to is there, and was read as far as it has to be. */
  readonly canAgree: boolean;
  readonly onBack: () => void;
  readonly onRefresh: () => void;
  readonly onClose: () => void;
  readonly onDecide: (result: 'agree' | 'cancel') => void;
}

export function PageToolbar(props: PageToolbarProps) {
  const { url, title, toolbar = {}, canGoBack, isScrollable, canAgree, onBack, onRefresh, onClose, onDecide } = props;
  const { t } = useTranslation();

  const share = async () => {
    const message = t('browser.shareMessage', { url });
    try {
      await shareOut({ url, title: title || t('browser.shareTitle'), message });
    } catch (cause) {
      if (!(cause instanceof Error && cause.message === DISMISSED)) log.error('Share error:', {}, cause);
    }
  };
  const openOutside = () => links.open(url).catch((cause) => log.error('Failed to open URL in browser:', {}, cause));

  return (
    <FloatingToolbar>
      {toolbar.preset === 'agreement' ? (
        <AgreementToolbar
          {...toolbar}
          agreeDisabled={!canAgree}
          onAgree={() => onDecide('agree')}
          onCancel={() => onDecide('cancel')}
          onShare={share}
          onOpenInBrowser={openOutside}
        />
      ) : (
        <BrowserToolbar
          canGoBack={canGoBack}
          isScrollable={isScrollable}
          onBack={onBack}
          onClose={onClose}
          onShare={share}
          onRefresh={onRefresh}
          onOpenInBrowser={openOutside}
          onHideToolbar={() => globalEventEmitter.emit(Events.UI_TOOLBAR_HIDE, undefined, EMITTER)}
        />
      )}
    </FloatingToolbar>
  );
}
