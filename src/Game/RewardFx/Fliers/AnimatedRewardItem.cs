/*
 * Turns one Flight record into a moving piece on screen. A caller picks one of three Initialize
 * methods, and each hands Launch a journey to await and an action for the arrival. Currency pieces
 * scatter, wait for a shared MoveDispersedItems event, then queue up and credit their counter on
 * arrival. Items and boosters share a longer presentation, and differ only in what they announce
 * when they land.
 */
using Flight = RibbonRoom.AnimatedRewardItemRunTimeData.SingleAnimatedRewardRunTimeData;

namespace RibbonRoom;

/// <summary>One flight of an ordinary set of rewards: a piece of a currency, an item or a booster.</summary>
public sealed class AnimatedRewardItem : Flier, IEventReceiver<BoardEvent.MoveDispersedItems>
{
    public AnimationLoop CollectableArrivalLoop = null!;
    public AnimationLoop MoveLoop = null!;
    public AnimationLoop Tier2ArrivalLoopSequence1 = null!;
    public AnimationLoop Tier2ArrivalLoopSequence2 = null!;
    public AnimationLoop MoveLoopTier2 = null!;
    public AnimationLoop MoveLoopToRewardsArea = null!;

    /// <summary>
    /// Set once by the event and not reset here, so a piece still scattering when the event comes
    /// goes on without waiting.
    /// </summary>
    private bool _released;

    public void OnEvent(BoardEvent.MoveDispersedItems e) => _released = true;

    /// <param name="queueTime">How long the piece lets the ones before it go ahead.</param>
    public void InitializeCollectableAnimation(Flight flight, Pocket pocket, float queueTime)
    {
        ShowPiece(pocket.Sprite);
        Carry(pocket, flight.amount);
        Launch(
            async () =>
            {
                await Pause(flight.delay);
                await Play(CollectableArrivalLoop, Scattered(0.5f));
                await Async.Until(() => _released, Life);
                // The delay is waited a second time, now with queueTime, so pieces released
                // together still leave one after another. With delay 0.1 and queueTime 0.3 this
                // piece leaves 0.4 seconds after its release.
                await Pause(flight.delay + queueTime);
                await FlyTo(flight.target, MoveLoop);
            },
            () => CollectableTweenAction(flight, pocket)
        );
    }

    public void InitializeItemAnimation(Flight flight)
    {
        Live.ShownBoard?.BoardScrollableAreaController?.PrepareForAfterEventLevelUpRewardAnimations(flight);
        var reward = flight.rewardData;
        Animate(flight, Prize.Item(reward.Id, reward.Level, reward.Count), () =>
        {
            // Read at arrival, so boardData must be set for item flights. An item the board's
            // dictionary knows squashes the play button, and any other animates the gem counter
            // instead.
            if (flight.boardData!.BoardItemDictionary.ContainsKey(reward.Id))
                Live.Home?.SquashPlayButton();
            else
                EventBus<CollectibleEvent.AnimateGoal>.Raise(new(Meta: false, CounterKind.Gem));
            if (flight.locationHandler?.IsFrom<ArchiveTaskLocation>() == true)
                EventBusRaiser.RewardAreaUIUpdate();
        });
    }

    public void InitializeBoosterAnimation(Flight flight)
    {
        var reward = flight.rewardData;
        Animate(flight, Prize.Booster(reward.Id, reward.Count), () =>
        {
            EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(reward.Id, UpdateAll: false));
            Live.Home?.SquashPlayButton();
        });
    }

    private void Animate(Flight flight, Prize prize, Action arrive)
    {
        Show(prize);
        Launch(
            async () =>
            {
                await Present(Tier2ArrivalLoopSequence1, Tier2ArrivalLoopSequence2, flight.delay);
                // Compared only after the presentation, when the target may have gone. A dead
                // target counts as not upwards, which keeps its position from being read.
                bool upwards = flight.target.IsAlive() && flight.target.WorldPosition.Y > Node.WorldPosition.Y;
                await FlyTo(flight.target, upwards ? MoveLoopToRewardsArea : MoveLoopTier2);
            },
            () =>
            {
                SoundRaiser.Raise(
                    flight.meta ? SoundController.Sounds.MetaPurchaseArrival : SoundController.Sounds.RewardControllerArrival
                );
                Burst();
                arrive();
            }
        );
    }

    private static void CollectableTweenAction(Flight flight, Pocket pocket)
    {
        var currency = pocket.Currency;
        SoundRaiser.Raise(CurrencyArrival.SoundOf(currency));
        CurrencyArrival.Credit(pocket, flight.amount, flight.meta, flight.isGoingLevelUp);
        // Each piece credits its own amount, but the announcement must come once per set, so it
        // hangs on the flag of the last piece and follows the credit.
        if (flight.lastCollectable)
            CurrencyArrival.AnnounceLastPiece(currency, flight.meta);
    }
}
