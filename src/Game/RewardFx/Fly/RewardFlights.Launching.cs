namespace RibbonRoom;

// One prize on its way: what carries it, and what happens where it lands.
public sealed partial class RewardFlights : IEventReceiver<CameraEvent.CameraChangedRequest>
{
    private const int PiecesPerCurrency = 4;

    /// <summary>What was in the air when the player left is there at once; what has yet to take off does so on the screen she went to.</summary>
    public void OnEvent(CameraEvent.CameraChangedRequest e) => Flier.LandAll();

    /// <param name="place">From the middle of the screen.</param>
    private void Launch(Prize prize, Vector2 place, float delay, Landings landings)
    {
        bool isAtHome = IsMeta;
        var target = AnimationEndTargets.Of(prize, isAtHome);
        if (!target.IsAlive() || RewardLayer.Area is not { } area)
        {
            Arrive(prize, target, isAtHome);
            return;
        }

        place += area.WorldRect.Center;
        if (prize.Kind == GameRewardType.Collectable && Pocket.Of(prize.Id) is { } pocket)
        {
            FloatingText.Spawn(area, prize.Amount, place, delay);
            for (int i = 0; i < PiecesPerCurrency; i++, delay += AnimationData.AnimatedCurrencyDelay)
            {
                var piece = prize with { Amount = RewardLayouts.Share(prize.Amount, PiecesPerCurrency, i) };
                bool isLast = i == PiecesPerCurrency - 1;
                Flier
                    .Create<PieceFlier>(area, place, landings.Expect())
                    .Initialize(pocket, piece.Amount, target, delay, () =>
                    {
                        Arrive(piece, target, isAtHome);
                        if (isLast)
                            CurrencyArrival.AnnounceLastPiece(pocket.Currency, isAtHome);
                    });
            }
            return;
        }

        if (target == AnimationEndTargets.GameplayActiveRewards)
            Live.ShownBoard?.BoardScrollableAreaController?.OpenRewardsArea();
        Flier.Create<PrizeFlier>(area, place, landings.Expect()).Initialize(prize, target, delay, () => Arrive(prize, target, isAtHome));
    }

    /// <summary>Also for what could not fly: then it is there at once.</summary>
    private void Arrive(Prize prize, Node? target, bool isAtHome)
    {
        if (prize.Kind == GameRewardType.Collectable)
        {
            if (Pocket.Of(prize.Id) is not { } pocket)
                return;
            CurrencyArrival.Credit(pocket, prize.Amount, isAtHome, isGoingLevelUp: Live.Player?.User.TempLevelUpReward is not null);
            SoundRaiser.Raise(CurrencyArrival.SoundOf(pocket.Currency));
            return;
        }

        if (prize.Kind == GameRewardType.UnlimitedEnergy)
        {
            AnimationEndTargets.Nudge(target);
            MasterController.Instance.ResumeUnlimitedEnergy();
            return;
        }

        SoundRaiser.Raise(SoundController.Sounds.MetaPurchaseArrival);
        if (isAtHome)
            Live.Home?.SquashPlayButton();
        else if (target == AnimationEndTargets.GameplayBackButton)
            AnimationEndTargets.Nudge(target);
        if (prize.Kind == GameRewardType.Booster)
            EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(prize.Id));
        else
            EventBusRaiser.RewardAreaUIUpdate();
    }
}
