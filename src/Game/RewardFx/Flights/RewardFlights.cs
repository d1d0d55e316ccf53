namespace RibbonRoom;

/// <summary>Shows what was paid as a flight to the place where it is kept, one kind after the other.</summary>
public sealed partial class RewardFlights : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    private readonly List<RewardEntry> _queuedRewards = [];

    /// <summary>Those in the air. The last to land sends off what still waits.</summary>
    private LandingCounter? _groupLandingCounter;
    private Action? _allLandedCallback;

    /// <summary>One for all that flies: the last to land ends it.</summary>
    private InputBlock? _inputBlock;

    public AnimationData AnimationData { get; } = AnimationData.Load();
    public RewardFlightTargets Targets { get; } = new();

    public bool IsAnimating => _groupLandingCounter is not null;

    private static bool IsHomeScreenShown => !CurrentGame.IsBoardShown;

    public static RewardFlights Create(Node parent) => new Node(nameof(RewardFlights), parent).AddComponent<RewardFlights>();

    /// <summary>They fly with the next that do. What is on its way passes on to whatever has joined in the meantime.</summary>
    public void QueueRewards(params IEnumerable<RewardEntry> rewards)
    {
        foreach (var reward in rewards)
        {
            int equalIndex = _queuedRewards.FindIndex(queued =>
                (queued.Kind, queued.Id, queued.Level) == (reward.Kind, reward.Id, reward.Level)
            );
            if (equalIndex >= 0)
            {
                int totalAmount = reward.Amount + _queuedRewards[equalIndex].Amount;
                _queuedRewards[equalIndex] = reward with { Amount = totalAmount };
            }
            else if (reward.Kind != GameRewardType.None)
                InsertInFlightOrder(reward);
        }
    }

    private void InsertInFlightOrder(RewardEntry reward)
    {
        var order = GetFlightOrder(reward);
        int earlierCount = _queuedRewards.Count(queued => GetFlightOrder(queued).CompareTo(order) <= 0);
        _queuedRewards.Insert(earlierCount, reward);
    }

    /// <summary>Sends off all that was kept.</summary>
    /// <param name="onAllLanded">Runs once, when nothing is in the air any more.</param>
    /// <param name="allowsPlayerInput">False where the player has to wait for what follows.</param>
    public void FlyQueuedRewards(Action? onAllLanded = null, bool allowsPlayerInput = true)
    {
        _allLandedCallback += onAllLanded;
        if (IsAnimating || _queuedRewards.Count > 0)
            BlockInputDuringFlight(allowsPlayerInput);
        if (!IsAnimating)
            FlyNextRewardGroup(delaySeconds: 0);
    }

    /// <summary>They flew over a screen that is gone.</summary>
    private void DiscardFlights()
    {
        foreach (var reward in _queuedRewards)
        {
            if (reward.Kind == GameRewardType.Collectable && CounterCurrency.FindByItemSetId(reward.Id) is { } currency)
                CurrentGame.CurrencyCounters?.RemoveLostPiece(currency, reward.Amount);
        }
        _queuedRewards.Clear();
        _groupLandingCounter = null;
        _allLandedCallback = null;
        _customAnimationArea = null;
        _inputBlock?.Dispose();
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (IsAnimating)
            DiscardFlights();
    }

    protected override void UpdateTick() => ReloadStaleCounters();

    /// <summary>
    /// Whatever flies is in the record already, so the player may go on: except over a popup that comes back behind it, where a lesson
    /// follows, and where whoever sent it off goes on when it has landed.
    /// </summary>
    private void BlockInputDuringFlight(bool allowsPlayerInput)
    {
        using var previousBlock = _inputBlock;
        bool isPlayerBlocked = previousBlock is { HasEnded: false, AllowsPlayerInput: false };
        bool mustPlayerWait = !allowsPlayerInput || isPlayerBlocked || PopupManager.IsAnyPopupActive() || Lessons.IsAnyActiveOrDue;
        _inputBlock = mustPlayerWait ? ScreenInput.Block(this) : ScreenInput.BlockAutomaticActions(this);
    }

    private void FlyNextRewardGroup(float delaySeconds)
    {
        if (_queuedRewards.Count == 0)
        {
            EndFlights();
            return;
        }
        int tier = GetFlightOrder(_queuedRewards[0]).Tier;
        var group = _queuedRewards.FindAll(reward => GetFlightOrder(reward).Tier == tier);
        _queuedRewards.RemoveRange(0, group.Count);
        LandingCounter? landingCounter = null;
        landingCounter = new(() =>
        {
            // Not when they were forgotten on their way.
            if (_groupLandingCounter == landingCounter)
                FlyNextRewardGroup(AnimationData.RewardTierInterval);
        });
        _groupLandingCounter = landingCounter;
        for (int i = 0; i < group.Count; i++)
        {
            StartFlight(group[i], FlightStartPositions.GetStartPosition(i, group), delaySeconds, landingCounter);
            delaySeconds += AnimationData.RewardSortingInterval;
        }
        landingCounter.FinishAddingFlights();
    }

    /// <summary>Prizes of the same tier fly together.</summary>
    private static (int Tier, int Order) GetFlightOrder(RewardEntry reward) =>
        reward.Kind switch
        {
            GameRewardType.Collectable => (1, reward.Id == (int)CollectableType.Gem ? 2 : 1),
            GameRewardType.Booster => (2, 1),
            GameRewardType.Item => (2, 2),
            _ => (3, 1),
        };

    private void EndFlights()
    {
        var onAllLanded = _allLandedCallback;
        _groupLandingCounter = null;
        _allLandedCallback = null;
        _inputBlock?.Dispose();
        PopupManager.PopupService.SetAllPopupsVisible(true);
        EventBusRaiser.RaiseRewardAnimationToggled(isStarted: false);
        onAllLanded?.Invoke();
    }

    private void ReloadStaleCounters()
    {
        if (MasterController.Instance is not { BoardEntity.User: { } user } master)
            return;
        bool underway =
            IsAnimating
            || FlyingObject.FlyingCount > 0
            || _queuedRewards.Count > 0
            || user.TempLevelUpPopupInfo.Set
            || master.PendingLevelUpChest is not null
            || !PlayerActivity.IsIdleWithoutPopup;
        master.CurrencyCounters.ReloadIfStale(underway, Time.DeltaSeconds);
    }
}
