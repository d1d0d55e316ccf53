namespace RibbonRoom;

// One prize on its way: what carries it, and what happens where it lands.
public sealed partial class RewardFlights : IEventReceiver<CameraEvent.CameraChangedRequest>
{
    private const int PiecesPerCurrency = 4;

    /// <summary>What was in the air when the player left is there at once; what has yet to take off does so on the screen she went to.</summary>
    public void OnEvent(CameraEvent.CameraChangedRequest e) => FlyingObject.LandAll();

    /// <summary>Each piece raises the counter as it lands. What cannot fly is there at once.</summary>
    public void FlyPieces(CounterCurrency pocket, IEnumerable<RewardPiece> pieces, Vector2 from, LandingCounter? landings = null)
    {
        bool isAtHome = IsMeta;
        var target = AnimationEndTargets.GetCounter(pocket, isAtHome);
        if (RewardLayer.Area is not { } area || !target.IsAlive())
        {
            CurrencyArrival.Land(pocket, pieces.Sum(piece => piece.Amount), isAtHome);
            return;
        }
        foreach (var piece in pieces)
            FlyingObject.Create<FlyingCurrencyPiece>(area, from, landings?.Expect()).Initialize(pocket, piece, target, isAtHome);
    }

    /// <param name="place">From the middle of the screen.</param>
    private void Launch(RewardEntry prize, Vector2 place, float delay, LandingCounter landings)
    {
        bool isAtHome = IsMeta;
        var (target, area) = (AnimationEndTargets.Of(prize, isAtHome), RewardLayer.Area);
        place += area?.WorldRect.Center ?? Vector2.Zero;
        if (prize.Kind == GameRewardType.Collectable)
        {
            if (CounterCurrency.Of(prize.Id) is not { } pocket)
                return;
            if (area != null)
                FloatingText.Spawn(area, prize.Amount, place, delay);
            var pieces = RewardPiece.Split(prize.Amount, PiecesPerCurrency, delay, AnimationData.AnimatedCurrencyDelay);
            FlyPieces(pocket, pieces, place, landings);
        }
        else if (area != null && target.IsAlive())
        {
            if (target == AnimationEndTargets.GameplayActiveRewards)
                CurrentGame.ShownBoard?.BoardScrollableAreaController?.OpenRewardsArea();
            FlyingObject
                .Create<FlyingReward>(area, place, landings.Expect())
                .Initialize(prize, target, delay, () => Arrive(prize, target, isAtHome));
        }
        else
            Arrive(prize, target, isAtHome);
    }

    /// <summary>Also for what could not fly: then it is there at once.</summary>
    private void Arrive(RewardEntry prize, Node? target, bool isAtHome)
    {
        if (prize.Kind == GameRewardType.UnlimitedEnergy)
        {
            AnimationEndTargets.Nudge(target);
            MasterController.Instance.ResumeUnlimitedEnergy();
            return;
        }

        SoundRaiser.Raise(SoundController.Sounds.MetaPurchaseArrival);
        if (isAtHome)
            CurrentGame.Home?.SquashPlayButton();
        else if (target == AnimationEndTargets.GameplayBackButton)
            AnimationEndTargets.Nudge(target);
        if (prize.Kind == GameRewardType.Booster)
            EventBus<BoardEvent.RewardBoosterArrived>.Raise(new(prize.Id));
        else
            EventBusRaiser.RewardAreaUIUpdate();
    }
}
