namespace RibbonRoom;

/// <summary>A piece of what a task pays or a collected item holds: it bursts out, flies to its counter and hands over its share.</summary>
public sealed class AnimatedCollectableController : Flier
{
    private const float EventBoardScale = 1.5f;

    public AnimationLoop AppearLoop = null!;
    public AnimationLoop CollectableMoveToUI = null!;

    private Node? _goalUI;
    private float _delay;

    public bool First { get; private set; }
    public bool Last { get; private set; }
    public int Amount { get; private set; }

    /// <summary>Of a stream of coins every second one clinks, or they drown the fanfare of what paid them.</summary>
    public bool IsSilent { get; set; }

    private static GameConfig Config => MasterController.Instance!.GameConfig;

    public static AnimatedCollectableController Create(Node board, Vector2 worldPosition, Action? landed = null) =>
        Create<AnimatedCollectableController>(RewardLayer.Area ?? board, worldPosition, landed);

    public void InitializeCollectable(BoardController board, BoardItemCollectable data, float delay, int reward, bool last) =>
        StartCurrency(board, data, delay, reward, last, burst: null);

    public void InitializeTaskCoinAnimatedItem(BoardController board, BoardItemCollectable data, float delay, int reward, bool last) =>
        StartCurrency(board, data, delay, reward, last, Config.TaskCoinAnimationParameters);

    public void InitializeTaskGemAnimatedItem(BoardController board, BoardItemCollectable data, float delay, int reward, bool last) =>
        StartCurrency(board, data, delay, reward, last, Config.TaskGemAnimationParameters);

    public void InitializeTaskXPAnimatedItem(BoardController board, BoardItemCollectable data, float delay, int reward, bool last) =>
        StartCurrency(board, data, delay, reward, last, Config.TaskXPAnimationParameters);

    public void InitializeBoardEventPoint(BoardController board, float delay, int reward, bool last, bool isFirst)
    {
        (_delay, Amount, Last) = (delay, reward, last);
        ShowPiece(board.BoardData.EventData!.EventPoint!);
        EventBus<CollectibleEvent.GetCollectibleImages>.Raise(new(CounterKind.BoardEventPoint, target => _goalUI = target ?? _goalUI));
        Start(Config.TaskBoardEventPointAnimationParameters, () =>
        {
            SoundRaiser.Raise(SoundController.Sounds.CollectGem);
            if (isFirst || last)
                EventBus<TaskEvent.BoardEventPointAnimationComplete>.Raise(new(isFirst, last));
        });
    }

    public void InitializeFeaturePoint(RewardPiece piece, TaskRewardFlight flight)
    {
        (_delay, Amount, First, Last) = (piece.Delay, piece.Amount, piece.Index == 0, piece.IsLast);
        ShowPiece(flight.Picture);
        Start(flight.Burst, () => flight.Arrived(this), flight.Target);
    }

    public void InitializeExtraItemReward(float delay, int reward, bool last, BoardTaskItem task, bool isEvent)
    {
        (_delay, Amount, Last) = (delay, reward, last);
        if (task.ExtraItems is [var extra, ..] && StringUtils.ParseSetIDAndLevelItemInfo(extra.SetIDLevel) is var item)
            Show(Prize.Item(item.SetID, item.Level, 1));
        var targets = MasterController.Instance!.Flights.AnimationEndTargets;
        _goalUI = isEvent ? targets.GameplayBackButton : targets.GameplayActiveRewards;
        Start(Config.TaskExtraRewardItemAnimationParameters, () =>
        {
            Burst();
            EventBusRaiser.RewardAreaUIUpdate();
        });
    }

    private void StartCurrency(BoardController board, BoardItemCollectable data, float delay, int reward, bool last, RewardBurst? burst)
    {
        (_delay, Amount, Last) = (delay, reward, last);
        bool isGoingLevelUp = Live.Player?.User.TempLevelUpReward is not null;
        var pocket = Pocket.Of(data.SetID);
        ShowPiece(pocket?.Sprite ?? data.Image);
        if (pocket is { } counted)
        {
            _goalUI = MasterController.Instance.Flights.AnimationEndTargets.GetCounter(counted, atHome: false);
            Carry(counted, reward);
        }
        else
            EventBus<CollectibleEvent.GetCollectibleImages>.Raise(new(data.collectableType, target => _goalUI = target ?? _goalUI));

        if (burst != null && board.EventEntity != null)
            burst = burst with { Size = burst.Size * EventBoardScale };
        Start(burst, () => CollectableAnimationComplete(data.collectableType, pocket, isGoingLevelUp));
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
    private void Start(RewardBurst? burst, Action arrive, Func<Node?>? target = null) =>
        Launch(
            async () =>
            {
                if (burst != null)
                    await DisperseTaskItemsWithScale(burst);
                await Pause(_delay);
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

    private void CollectableAnimationComplete(CounterKind goal, Pocket? counter, bool isGoingLevelUp)
    {
        if (counter is not { } pocket)
        {
            EventBus<CollectibleEvent.AnimateGoal>.Raise(new(Meta: false, goal));
            return;
        }

        CurrencyArrival.Credit(pocket, Amount, atHome: false, isGoingLevelUp);
        if (!IsSilent)
            SoundRaiser.Raise(CurrencyArrival.SoundOf(pocket.Currency));
        if (!Last)
            return;
        switch (goal)
        {
            case CounterKind.Gem:
                EventBus<TaskEvent.LastGemArrived>.Raise(new());
                break;
            case CounterKind.Coin:
                EventBus<TaskEvent.LastCoinArrived>.Raise(new());
                break;
            case CounterKind.Energy:
                EventBus<TaskEvent.LastEnergyArrived>.Raise(new());
                break;
            default:
                EventBus<TaskEvent.LastXPArrived>.Raise(new(isGoingLevelUp));
                break;
        }
    }
}
