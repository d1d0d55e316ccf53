namespace RibbonRoom;

/// <summary>
/// A flying piece of a task reward or of a collected item. It bursts out, flies to its counter and adds its part of the amount there.
/// </summary>
public sealed class FlyingBoardReward : FlyingObject
{
    private const float BurstScaleOnEventBoard = 1.5f;

    public AnimationPreset AppearAnimation = null!;
    public AnimationPreset FlyAnimation = null!;

    private Node? _target;

    /// <summary>True for every second coin of a group, because too many coin sounds would cover the other sounds.</summary>
    public bool IsLandingSoundMuted { get; set; }

    private static GameConfig GameConfig => GameRoot.Instance!.GameConfig;

    public static FlyingBoardReward Create(Node board, Vector2 worldPosition, Action? onLanded = null) =>
        Create<FlyingBoardReward>(RewardLayer.LayerNode ?? board, worldPosition, onLanded);

    /// <param name="burst">How the pieces burst out of the task card, or null if they do not come from one.</param>
    public void InitializeForCurrency(
        BoardController board,
        CollectableBoardItem currencyItem,
        RewardPiece piece,
        TaskRewardBurst? burst = null
    )
    {
        // The level-up is checked before the flight, because stars of an earlier task must not open the level-up chest.
        bool isLevelingUp = CurrentGame.Player?.User.TempLevelUpReward is not null;
        var counter = DisplayedCurrency.FindById(currencyItem.SetID);
        ShowCurrencyPiece(counter?.Sprite ?? currencyItem.Image);
        if (counter is { } knownCounter)
        {
            _target = GameRoot.Instance.RewardFlights.FlightTargets.GetCounterNode(knownCounter, isAtHome: false);
            SetCarriedCurrency(knownCounter, piece.Amount);
        }
        else
            _target = FindCounterIcon(currencyItem.collectableType) ?? _target;

        if (burst != null && board.EventEntity != null)
            burst = burst with { Size = burst.Size * BurstScaleOnEventBoard };
        StartBurstAndFlight(piece, burst, () => AddToCounter(piece, currencyItem.collectableType, counter, isLevelingUp));
    }

    public void InitializeForBoardWeekPoints(BoardController board, RewardPiece piece)
    {
        ShowCurrencyPiece(board.BoardData.EventData!.EventPoint!);
        _target = FindCounterIcon(CounterKind.BoardEventPoint) ?? _target;
        StartBurstAndFlight(piece, GameConfig.TaskBoardEventPointAnimationParameters, () =>
        {
            SoundEffects.Play(SoundController.Sounds.CollectGem);
            if (piece.IsFirst || piece.IsLast)
                EventBus<TaskEvents.BoardWeekPointsArrived>.Raise(new(piece.IsFirst, piece.IsLast));
        });
    }

    public void InitializeForFeaturePoints(RewardPiece piece, TaskRewardFlight flight)
    {
        ShowCurrencyPiece(flight.Sprite);
        StartBurstAndFlight(piece, flight.LandingEffect, () => flight.OnPieceLanded(piece), flight.GetFlightTarget);
    }

    public void InitializeForExtraRewardItem(RewardPiece piece, CustomerTask task, bool isEventBoard)
    {
        if (task.ExtraItems is [var firstItem, ..])
            ShowReward(RewardEntry.CreateForItem(ItemKeyConverter.ParseItemInfo(firstItem.SetIDLevel), 1));
        var targets = GameRoot.Instance!.RewardFlights.FlightTargets;
        _target = isEventBoard ? targets.BoardHomeButton : targets.BoardRewardsArea;
        StartBurstAndFlight(piece, GameConfig.TaskExtraRewardItemAnimationParameters, () =>
        {
            PlayLandingBurst();
            EventBusRaiser.RequestRewardsAreaUpdate();
        });
    }

    /// <summary>
    /// Hides the pieces while a popup is open, because the level-up chest can open before the last pieces have landed on the board.
    /// </summary>
    protected override void LateUpdate()
    {
        base.LateUpdate();
        var isCovered = PopupManager.IsAnyPopupActive();
        Picture.Alpha = isCovered ? 0 : 1;
        if (isCovered)
            Trail?.SetActive(false);
    }

    /// <param name="target">Returns the target, if it is known only when the piece starts to fly.</param>
    private void StartBurstAndFlight(RewardPiece piece, TaskRewardBurst? burst, Action landingEffect, Func<Node?>? target = null) =>
        StartFlight(
            async () =>
            {
                if (burst != null)
                {
                    await BurstOutOfTaskCard(burst);
                    await Wait(piece.DelaySeconds);
                }
                else
                {
                    await Wait(piece.DelaySeconds);
                    await PlayAnimation(AppearAnimation, GetRandomNearbyPosition(0.35f));
                }
                await FlyTo(target?.Invoke() ?? _target, FlyAnimation);
            },
            landingEffect
        );

    private Task BurstOutOfTaskCard(TaskRewardBurst burst)
    {
        float sideways = Rng.PickInRangeForVisualEffect(burst.LeastSideways, burst.MostSideways);
        bool toTheRight = Rng.PickInRangeForVisualEffect(0, 1) > 0.5f;
        float upwards = Rng.PickInRangeForVisualEffect(burst.Lowest, burst.Highest);
        Vector2 offset = new(toTheRight ? sideways : -sideways, upwards);
        Node.ScaleTo(burst.Size, burst.Seconds).SetEase(Ease.OutBack);
        return Node.Move(Node.WorldPosition + offset, burst.Seconds).WaitForEnd(DestroyToken);
    }

    private static Node? FindCounterIcon(CounterKind counterKind)
    {
        Node? foundIcon = null;
        EventBus<CurrencyCounterEvents.FindCurrencyCounterIcon>.Raise(new(counterKind, icon => foundIcon = icon ?? foundIcon));
        return foundIcon;
    }

    private void AddToCounter(RewardPiece piece, CounterKind counterKind, DisplayedCurrency? counter, bool isLevelingUp)
    {
        if (counter is not { } knownCounter)
        {
            EventBus<CurrencyCounterEvents.PlayCurrencyArrivalAnimation>.Raise(new(IsOnHomeScreen: false, counterKind));
            return;
        }

        LandedCurrencyHandler.AddToCounter(knownCounter, piece.Amount, isAtHome: false, isLevelingUp);
        if (!IsLandingSoundMuted)
            SoundEffects.Play(LandedCurrencyHandler.GetLandingSound(knownCounter.Currency));
        if (isLevelingUp && piece.IsLast && knownCounter.Currency == CollectableType.XP)
            GameRoot.Instance.LevelUpController?.OpenLevelUpPopup();
    }
}
