namespace RibbonRoom;

// Starts the flight of a single reward and handles its landing.
public sealed partial class RewardFlights : IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>
{
    private const int PiecesPerCurrencyReward = 4;

    /// <summary>
    /// When the player switches between home screen and board, rewards in flight land at once. Rewards that are still queued fly on the new
    /// screen.
    /// </summary>
    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => FlyingObject.FinishAllFlights();

    /// <summary>Lets pieces of a currency fly to their counter. If the pieces cannot fly, the whole amount is added at once.</summary>
    public void FlyCurrencyPieces(
        CurrencyKind currency,
        IEnumerable<FlyingRewardPiece> pieces,
        Vector2 startPosition,
        RewardFlightGroup? flightGroup = null
    )
    {
        bool isAtHome = IsHomeScreenShown;
        var target = FlightTargets.GetCounterNode(currency, isAtHome);
        if (FlyingRewardsLayer.LayerNode is not { } area || !target.IsAlive())
        {
            CurrencyCounterUpdater.AddToCounterWithSound(currency, pieces.Sum(piece => piece.Amount), isAtHome);
            return;
        }
        foreach (var piece in pieces)
            FlyingObject
                .Create<FlyingCurrencyPiece>(area, startPosition, flightGroup?.AddFlightAndGetLandedCallback())
                .Initialize(currency, piece, target, isAtHome);
    }

    /// <param name="startPosition">The start position, relative to the center of the screen.</param>
    private void StartRewardFlight(RewardEntry reward, Vector2 startPosition, float delaySeconds, RewardFlightGroup flightGroup)
    {
        var layer = FlyingRewardsLayer.LayerNode;
        startPosition += layer?.WorldRect.Center ?? Vector2.Zero;
        if (reward.Kind == RewardKind.Collectable)
        {
            StartCurrencyFlight(reward, startPosition, delaySeconds, flightGroup);
            return;
        }
        bool isAtHome = IsHomeScreenShown;
        var target = FlightTargets.GetTargetNodeForReward(reward, isAtHome);
        if (layer == null || !target.IsAlive())
        {
            ShowRewardArrival(reward, target, isAtHome);
            return;
        }
        if (target == FlightTargets.BoardRewardsArea)
            CurrentGame.TaskStrip?.ReserveSpaceForRewardsArea();
        FlyingObject
            .Create<FlyingReward>(layer, startPosition, flightGroup.AddFlightAndGetLandedCallback())
            .Initialize(reward, target, delaySeconds, () => ShowRewardArrival(reward, target, isAtHome));
    }

    private void StartCurrencyFlight(RewardEntry reward, Vector2 startPosition, float delaySeconds, RewardFlightGroup flightGroup)
    {
        if (CurrencyKind.FindById(reward.Id) is not { } currency)
            return;
        if (FlyingRewardsLayer.LayerNode is { } layer)
            FloatingAmountText.Show(layer, reward.Amount, startPosition, delaySeconds);
        var pieces = FlyingRewardPiece.SplitIntoPieces(
            reward.Amount,
            PiecesPerCurrencyReward,
            delaySeconds,
            RewardAnimationConfig.AnimatedCurrencyDelay
        );
        FlyCurrencyPieces(currency, pieces, startPosition, flightGroup);
    }

    /// <summary>Shows that a reward has arrived. Also called for rewards that cannot fly.</summary>
    private void ShowRewardArrival(RewardEntry reward, Node? target, bool isAtHome)
    {
        if (reward.Kind == RewardKind.UnlimitedEnergy)
        {
            FlightTargets.PulseTargetHitByReward(target);
            CurrentGame.EnergyRefill.ResumeUnlimitedEnergy();
            return;
        }

        SoundEffects.Play(SoundController.Sounds.MetaPurchaseArrival);
        if (isAtHome)
            CurrentGame.HomeUI?.PulsePlayButton();
        else if (target == FlightTargets.BoardHomeButton)
            FlightTargets.PulseTargetHitByReward(target);
        if (reward.Kind == RewardKind.Booster)
            EventBus<BoardEvents.BoosterRewardArrived>.Raise(new(reward.Id));
        else
            EventRaiser.RequestRewardsAreaUpdate();
    }
}
