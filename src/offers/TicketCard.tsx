/** A ticket, or a stack of them for one event, as a card of paper that lets its holder in. */
import { memo, type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { delay } from '@/core/util/timing';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import { OfferComputedState } from '@/data/records/offers/offerVocabulary';
import type { TravelTime } from '@/location/caches';
import { getContrastColor, getContrastMode, toReadablePair } from '@/shared/ui/theme/colors';
import { getSize } from '@/shared/ui/theme/getSize';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { type Paper, PaperContext, usePaper } from './cardBody/paper';
import { TurningCard, type TurningCardHandle } from './cardBody/TurningCard';
import { useBusyReport } from './cardBody/useBusyReport';
import { OFFER_BORDER_RADIUS_KEY } from './cardMeasures';
import { SUCCESS_MS, useTicketCheckIn } from './checkIn/useTicketCheckIn';
import { useMoment } from './hooks/useMoment';
import { offerName, termsOf } from './offerNames';
import { TicketFooter } from './tickets/TicketFooter';
import { TicketFront, type TicketFrontProps } from './tickets/TicketFront';
import { TicketShape } from './tickets/TicketShape';
import { TICKET_CUTOUT_RADIUS } from './tickets/ticketPath';

interface TicketCardProps extends Pick<TicketFrontProps, 'spread' | 'onExpand' | 'onCollapse'> {
  readonly ticket: Offer;
  /** All tickets of the stack that the card stands for. */
  readonly stack?: readonly Offer[];
  /** Whoever has these may check them in together. */
  readonly groupCheckin?: boolean;
  readonly width: number;
  readonly height: number;
  /** The card in front of the others. */
  readonly isActive?: boolean;
  /** While a code shows, and from the press until the person has seen that they are in: nothing may move. */
  readonly onBusy?: (isBusy: boolean) => void;
  readonly onCheckedIn?: () => void;
  /** The way to the venue, where it is known. */
  readonly eta?: TravelTime | null;
}

const ALONE: readonly Offer[] = [];

export const TicketCard = memo(function TicketCard({
  ticket,
  stack = ALONE,
  groupCheckin = false,
  width,
  height,
  isActive = true,
  onBusy,
  onCheckedIn,
  eta,
  ...controls
}: TicketCardProps) {
  const now = useMoment(useMemo(() => [ticket], [ticket]));
  const card = useRef<TurningCardHandle>(null);
  const code = useMemo(
    () => ({
      show: async () => {
        if (!card.current) throw new Error('The card is gone');
        await card.current.showCode();
      },
      hide: () => card.current?.hideCode(),
    }),
    [],
  );
  const { checkIn, checkInAll, isProcessing, isSuccess } = useTicketCheckIn(code);
  const state = calculateTicketState(ticket, now);
  const stub = getSize(160);
  const isGroup = groupCheckin && stack.length > 1;

  const [isShowing, setShowing] = useState(false);
  const [isLettingIn, setLettingIn] = useState(false);
  useBusyReport(isShowing || isLettingIn, onBusy);

  const letIn = async (): Promise<void> => {
    setLettingIn(true);
    const isIn = await (isGroup ? checkInAll(stack) : checkIn(ticket));
    if (isIn) await delay(SUCCESS_MS);
    setLettingIn(false);
    if (isIn) onCheckedIn?.();
  };
  const showAgain = useCallback(() => void code.show().catch(() => undefined), [code]);

  return (
    <TurningCard
      ref={card}
      offer={ticket}
      title={offerName(ticket)}
      terms={termsOf(ticket)}
      width={width}
      height={height}
      stackCount={stack.length}
      edgeHeight={height / 2}
      isActive={isActive}
      onRedemptionActive={setShowing}
      renderFace={(content, faceHeight) => (
        <TicketFace width={width} height={faceHeight} stub={stub}>
          {content}
        </TicketFace>
      )}
      renderFront={(faceHeight, turn) => (
        <OnPaper>
          {({ fill, ink }) => (
            <TicketFront
              {...controls}
              ticket={ticket}
              width={width}
              height={faceHeight}
              stub={stub}
              ink={ink}
              paper={fill}
              stackCount={stack.length}
              onTurn={turn}
              footer={
                <TicketFooter
                  ticket={ticket}
                  state={state}
                  now={now}
                  width={width}
                  ink={ink}
                  isProcessing={isProcessing && !isShowing}
                  isSuccess={isSuccess || isShowing}
                  groupCount={isGroup ? stack.length : 1}
                  eta={eta}
                  onCheckIn={letIn}
                  onShowAgain={state === OfferComputedState.CHECKEDIN && ticket.barcode ? showAgain : undefined}
                />
              }
            />
          )}
        </OnPaper>
      )}
    />
  );
});
TicketCard.displayName = 'TicketCard';

function OnPaper({ children }: { readonly children: (paper: Paper) => ReactNode }) {
  return children(usePaper() ?? { fill: '#FFFFFF', ink: '#000000' });
}

interface TicketFaceProps {
  readonly width: number;
  readonly height: number;
  readonly stub: number;
  readonly children: ReactNode;
}

/** The brand's colour decides whether what stands on it is light or dark, whatever the phone's mode. */
function TicketFace({ width, height, stub, children }: TicketFaceProps) {
  const { colors, borderRadius } = useTheme();
  const { brand } = colors.background;
  const { fill, onFill } = toReadablePair(brand, getContrastColor(brand));
  const paper = useMemo(() => ({ fill, ink: onFill }), [fill, onFill]);
  return (
    <TicketShape
      width={width}
      height={height}
      backgroundColor={fill}
      borderRadius={borderRadius[OFFER_BORDER_RADIUS_KEY]}
      cutoutRadius={TICKET_CUTOUT_RADIUS}
      cutoutPosition={(height - stub) / height}
    >
      <PaperContext value={paper}>
        <ForcedTheme mode={getContrastMode(fill)}>{children}</ForcedTheme>
      </PaperContext>
    </TicketShape>
  );
}
