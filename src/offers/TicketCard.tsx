/** A ticket, or a stack of them for one event, as a card of paper that lets its holder in. */
import { memo, type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { delay } from '@/core/util/timing';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import { OfferComputedState } from '@/data/records/offers/offerVocabulary';
import { getContrastColor, getContrastMode, toReadablePair } from '@/shared/ui/theme/colors';
import { getSize } from '@/shared/ui/theme/getSize';
import { ForcedTheme, useTheme } from '@/shared/ui/theme/ThemeProvider';
import { InkContext, useInk } from './cardBody/ink';
import { TurningCard, type TurningCardHandle } from './cardBody/TurningCard';
import { useBusyReport } from './cardBody/useBusyReport';
import { useMoment } from './hooks/useMoment';
import { offerName, termsOf } from './offerNames';
import { TicketFooter } from './tickets/TicketFooter';
import { TicketFront, type TicketFrontProps } from './tickets/TicketFront';
import { TicketShape } from './tickets/TicketShape';
import { SUCCESS_MS, useTicketCheckIn } from './useTicketCheckIn';

export interface TicketCardProps extends Pick<TicketFrontProps, 'spread' | 'onExpand' | 'onCollapse' | 'onClose'> {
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
      renderFace={(content, faceHeight, isFront) => (
        <TicketFace width={width} height={faceHeight} stub={stub} isFront={isFront}>
          {content}
        </TicketFace>
      )}
      renderFront={(faceHeight, turn) => (
        <Inked>
          {(ink) => (
            <TicketFront
              {...controls}
              ticket={ticket}
              width={width}
              height={faceHeight}
              stub={stub}
              ink={ink}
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
                  onCheckIn={letIn}
                  onShowAgain={state === OfferComputedState.CHECKEDIN && ticket.barcode ? showAgain : undefined}
                />
              }
            />
          )}
        </Inked>
      )}
    />
  );
});
TicketCard.displayName = 'TicketCard';

function Inked({ children }: { readonly children: (ink: string) => ReactNode }) {
  return children(useInk() ?? '#000000');
}

interface TicketFaceProps {
  readonly width: number;
  readonly height: number;
  readonly stub: number;
  readonly isFront: boolean;
  readonly children: ReactNode;
}

/** The brand's colour decides whether what stands on it is light or dark, whatever the phone's mode. */
function TicketFace({ width, height, stub, isFront, children }: TicketFaceProps) {
  const { brand } = useTheme().colors.background;
  const { fill, onFill } = toReadablePair(brand, getContrastColor(brand));
  return (
    <TicketShape width={width} height={height} stub={stub} fill={fill} hasShade={isFront}>
      <InkContext value={onFill}>
        <ForcedTheme mode={getContrastMode(fill)}>{children}</ForcedTheme>
      </InkContext>
    </TicketShape>
  );
}
