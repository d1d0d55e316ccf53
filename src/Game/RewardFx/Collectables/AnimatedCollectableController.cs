namespace RibbonRoom;

/// <summary>A piece of what a task pays or a collected item holds: it bursts out, flies to its counter and hands over its share.</summary>
public sealed class AnimatedCollectableController : FlyingObject
{
    private const float EventBoardScale = 1.5f;

    public AnimationLoop AppearLoop = null!;
    public AnimationLoop CollectableMoveToUI = null!;

    private Node? _goalUI;

    /// <summary>Of a stream of coins every second one clinks, or they drown the fanfare of what paid them.</summary>
    public bool IsSilent { get; set; }

    private static GameConfig Config => MasterController.Instance!.GameConfig;

    public static AnimatedCollectableController Create(Node board, Vector2 worldPosition, Action? landed = null) =>
        Create<AnimatedCollectableController>(RewardLayer.Area ?? board, worldPosition, landed);

    /// <param name="burst">Out of a customer's card.</param>
    public void InitializeCurrency(BoardController board, BoardItemCollectable data, RewardPiece piece, RewardBurst? burst = null)
    {
        // As it leaves: the stars of the customer before must not open the chest.
        bool isGoingLevelUp = CurrentGame.Player?.User.TempLevelUpReward is not null;
        var pocket = CounterCurrency.Of(data.SetID);
        ShowPiece(pocket?.Sprite ?? data.Image);
        if (pocket is { } counted)
        {
            _goalUI = MasterController.Instance.Flights.AnimationEndTargets.GetCounter(counted, atHome: false);
            Carry(counted, piece.Amount);
        }
        else
            EventBus<CollectibleEvent.GetCollectibleImages>.Raise(new(data.collectableType, target => _goalUI = target ?? _goalUI));

        if (burst != null && board.EventEntity != null)
            burst = burst with { Size = burst.Size * EventBoardScale };
        Start(piece, burst, () => Arrive(piece, data.collectableType, pocket, isGoingLevelUp));
    }

    public void InitializeBoardEventPoint(BoardController board, RewardPiece piece)
    {
        ShowPiece(board.BoardData.EventData!.EventPoint!);
        EventBus<CollectibleEvent.GetCollectibleImages>.Raise(new(CounterKind.BoardEventPoint, target => _goalUI = target ?? _goalUI));
        Start(piece, Config.TaskBoardEventPointAnimationParameters, () =>
        {
            SoundRaiser.Raise(SoundController.Sounds.CollectGem);
            if (piece.IsFirst || piece.IsLast)
                EventBus<TaskEvent.BoardEventPointAnimationComplete>.Raise(new(piece.IsFirst, piece.IsLast));
        });
    }

    public void InitializeFeaturePoint(RewardPiece piece, TaskRewardFlight flight)
    {
        ShowPiece(flight.Picture);
        Start(piece, flight.Burst, () => flight.Arrived(piece), flight.Target);
    }

    public void InitializeExtraItemReward(RewardPiece piece, BoardTaskItem task, bool isEvent)
    {
        if (task.ExtraItems is [var extra, ..] && StringUtils.ParseSetIDAndLevelItemInfo(extra.SetIDLevel) is var item)
            Show(RewardEntry.Item(item.SetID, item.Level, 1));
        var targets = MasterController.Instance!.Flights.AnimationEndTargets;
        _goalUI = isEvent ? targets.GameplayBackButton : targets.GameplayActiveRewards;
        Start(piece, Config.TaskExtraRewardItemAnimationParameters, () =>
        {
            Burst();
            EventBusRaiser.RewardAreaUIUpdate();
        });
    }

    /// <summary>The chest of a new level opens while the last pieces are still on their way to the board, which then lies beneath it.</summary>
    protected override void LateUpdate()
    {
        base.LateUpdate();
        var isCovered = PopupManager.IsAnyPopupActive();
        Image.Alpha = isCovered ? 0 : 1;
        if (isCovered)
            Trail?.SetActive(false);
    }

    /// <param name="target">Where to, if that is known only as the piece leaves.</param>
    private void Start(RewardPiece piece, RewardBurst? burst, Action arrive, Func<Node?>? target = null) =>
        Launch(
            async () =>
            {
                if (burst != null)
                    await DisperseTaskItemsWithScale(burst);
                await Pause(piece.Delay);
                if (burst is null)
                    await Play(AppearLoop, Scattered(0.35f));
                await FlyTo(target?.Invoke() ?? _goalUI, CollectableMoveToUI);
            },
            arrive
        );

    private Task DisperseTaskItemsWithScale(RewardBurst burst)
    {
        float dx = Rng.Cosmetic(burst.LeastSideways, burst.MostSideways) * (Rng.Cosmetic(0, 1) > 0.5f ? 1 : -1);
        float dy = Rng.Cosmetic(burst.Lowest, burst.Highest);
        Node.ScaleTo(burst.Size, burst.Seconds).With(Ease.OutBack);
        return Node.Move(Node.WorldPosition + new Vector2(dx, dy), burst.Seconds).Wait(Life);
    }

    private void Arrive(RewardPiece piece, CounterKind goal, CounterCurrency? counter, bool isGoingLevelUp)
    {
        if (counter is not { } pocket)
        {
            EventBus<CollectibleEvent.AnimateGoal>.Raise(new(Meta: false, goal));
            return;
        }

        CurrencyArrival.Credit(pocket, piece.Amount, atHome: false, isGoingLevelUp);
        if (!IsSilent)
            SoundRaiser.Raise(CurrencyArrival.SoundOf(pocket.Currency));
        if (isGoingLevelUp && piece.IsLast && pocket.Currency == CollectableType.XP)
            MasterController.Instance.UserXPController?.OpenLevelUpPopup();
    }
}
