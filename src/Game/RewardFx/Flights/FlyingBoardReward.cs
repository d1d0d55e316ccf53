namespace RibbonRoom;

/// <summary>
/// A flying piece of a task reward or of a collected item. It bursts out, flies to its counter and adds its part of the amount there.
/// </summary>
public sealed class FlyingBoardReward : FlyingObject
{
    private const float BurstScaleOnEventBoard = 1.5f;

    public AnimationPreset AppearAnimation = null!;
    public AnimationPreset FlyAnimation = null!;

    /// <summary>True for every second coin of a group, because too many coin sounds would cover the other sounds.</summary>
    public bool IsLandingSoundMuted { get; set; }

    private static GameConfig GameConfig => CurrentGame.GameConfig;

    public static FlyingBoardReward Create(Node board, Vector2 worldPosition, Action? onLanded = null) =>
        Create<FlyingBoardReward>(FlyingRewardsLayer.LayerNode ?? board, worldPosition, onLanded);

    /// <param name="burst">How the pieces burst out of the task card, or null if they do not come from one.</param>
    public void InitializeForCurrency(
        BoardSession session,
        CollectableBoardItem currencyItem,
        FlyingRewardPiece piece,
        TaskRewardBurstOptions? burst = null
    )
    {
        // The level-up is checked before the flight, because stars of an earlier task must not open the level-up chest.
        bool isLevelingUp = CurrentGame.Player?.User.IsLevelUpPending() == true;
        if (burst != null && session.EventEntity != null)
            burst = burst with { Size = burst.Size * BurstScaleOnEventBoard };
        var currency = CurrencyKind.FindById(currencyItem.SetID)!.Value;
        ShowCurrencyPiece(currency.Sprite);
        var target = CurrentGame.RewardFlights.FlightTargets.GetCounterNode(currency, isAtHome: false);
        SetCarriedCurrency(currency, piece.Amount);
        AppearAndFly(piece, burst, target, () => AddToCounter(piece, currency, isLevelingUp));
    }

    public void InitializeForBoardWeekPoints(BoardSession session, FlyingRewardPiece piece)
    {
        ShowCurrencyPiece(session.BoardData.EventData!.EventPoint!);
        var target = CurrentGame.TaskStrip?.Icons.BoardWeekIcon?.StarImage.Node;
        AppearAndFly(piece, GameConfig.TaskBoardEventPointAnimationParameters, target, () =>
        {
            SoundEffects.Play(SoundController.Sounds.CollectGem);
            if (piece.IsFirst || piece.IsLast)
                CurrentGame.TaskStrip?.Icons.BoardWeekIcon?.OnPointsArrived(piece.IsFirst, piece.IsLast);
        });
    }

    public void InitializeForFeaturePoints(FlyingRewardPiece piece, TaskRewardFlight flight)
    {
        ShowCurrencyPiece(flight.Sprite);
        AppearAndFly(piece, flight.Burst, flight.GetFlightTarget, () => flight.OnPieceLanded(piece));
    }

    public void InitializeForExtraRewardItem(FlyingRewardPiece piece, CustomerTask task, bool isEventBoard)
    {
        if (task.ExtraItems is [var firstItem, ..])
            ShowReward(RewardEntry.CreateForItem(ItemKeyConverter.ParseItemInfo(firstItem.SetIDLevel), 1));
        var targets = CurrentGame.RewardFlights.FlightTargets;
        var target = isEventBoard ? targets.BoardHomeButton : targets.BoardRewardsArea;
        AppearAndFly(piece, GameConfig.TaskExtraRewardItemAnimationParameters, target, () =>
        {
            PlayLandingBurst();
            EventRaiser.RequestRewardsAreaUpdate();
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

    private void AppearAndFly(FlyingRewardPiece piece, TaskRewardBurstOptions? burst, Node? target, Action landingEffect) =>
        AppearAndFly(piece, burst, () => target, landingEffect);

    /// <param name="getTarget">Returns the target. It is called when the piece starts to fly.</param>
    private void AppearAndFly(FlyingRewardPiece piece, TaskRewardBurstOptions? burst, Func<Node?> getTarget, Action landingEffect) =>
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
                await FlyTo(getTarget(), FlyAnimation);
            },
            landingEffect
        );

    private Task BurstOutOfTaskCard(TaskRewardBurstOptions burst)
    {
        float sideways = Rng.PickInRangeForVisualEffect(burst.LeastSideways, burst.MostSideways);
        bool toTheRight = Rng.PickInRangeForVisualEffect(0, 1) > 0.5f;
        float upwards = Rng.PickInRangeForVisualEffect(burst.Lowest, burst.Highest);
        Vector2 offset = new(toTheRight ? sideways : -sideways, upwards);
        Node.ScaleTo(burst.Size, burst.Seconds).SetEase(Ease.OutBack);
        return Node.Move(Node.WorldPosition + offset, burst.Seconds).WaitForEnd(DestroyToken);
    }

    private void AddToCounter(FlyingRewardPiece piece, CurrencyKind currency, bool isLevelingUp)
    {
        CurrencyCounterUpdater.AddToCounter(currency, piece.Amount, isAtHome: false, isLevelingUp);
        if (!IsLandingSoundMuted)
            SoundEffects.Play(CurrencyCounterUpdater.GetLandingSound(currency.CollectableType));
        if (isLevelingUp && piece.IsLast && currency.CollectableType == CollectableType.XP)
            CurrentGame.LevelUpController?.OpenLevelUpPopup();
    }
}

/// <summary>How task rewards burst out of the task card in pieces before they fly to their counter. Distances are in cells.</summary>
public sealed record TaskRewardBurstOptions
{
    public int MostPieces = 1;

    // Each piece moves to the side by a random distance between these two values, and stops at a random height between the two values
    // below.
    public float LeastSideways,
        MostSideways;
    public float Lowest,
        Highest;

    /// <summary>The final scale of a piece.</summary>
    public float Size = 1;
    public float Seconds;

    /// <summary>How long the first piece waits before it flies, in seconds.</summary>
    public float Delay;
}
