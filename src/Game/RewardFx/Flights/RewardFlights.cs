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
        foreach (var prize in rewards)
        {
            int known = _queuedRewards.FindIndex(entry => (entry.Kind, entry.Id, entry.Level) == (prize.Kind, prize.Id, prize.Level));
            if (known >= 0)
                _queuedRewards[known] = prize with { Amount = prize.Amount + _queuedRewards[known].Amount };
            else if (prize.Kind != GameRewardType.None)
                _queuedRewards.Insert(_queuedRewards.Count(entry => GetFlightOrder(entry).CompareTo(GetFlightOrder(prize)) <= 0), prize);
        }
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
        foreach (var prize in _queuedRewards)
            if (prize.Kind == GameRewardType.Collectable && CounterCurrency.FindByItemSetId(prize.Id) is { } pocket)
                CurrentGame.CurrencyCounters?.RemoveLostPiece(pocket, prize.Amount);
        _queuedRewards.Clear();
        (_groupLandingCounter, _allLandedCallback, _customAnimationArea) = (null, null, null);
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
        using var before = _inputBlock;
        allowsPlayerInput &=
            before is not { HasEnded: false, AllowsPlayerInput: false } && !PopupManager.IsAnyPopupActive() && !Lessons.IsAnyActiveOrDue;
        _inputBlock = allowsPlayerInput ? ScreenInput.BlockAutomaticActions(this) : ScreenInput.Block(this);
    }

    private void FlyNextRewardGroup(float delaySeconds)
    {
        if (_queuedRewards.Count == 0)
        {
            EndFlights();
            return;
        }

        var tier = _queuedRewards.FindAll(entry => GetFlightOrder(entry).Tier == GetFlightOrder(_queuedRewards[0]).Tier);
        _queuedRewards.RemoveRange(0, tier.Count);
        LandingCounter? landings = null;
        landings = _groupLandingCounter = new(() =>
        {
            // Not when they were forgotten on their way.
            if (_groupLandingCounter == landings)
                FlyNextRewardGroup(AnimationData.RewardTierInterval);
        });
        for (int i = 0; i < tier.Count; i++, delaySeconds += AnimationData.RewardSortingInterval)
            StartFlight(tier[i], FlightStartPositions.GetStartPosition(i, tier), delaySeconds, landings);
        landings.FinishAddingFlights();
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
        var landed = _allLandedCallback;
        (_groupLandingCounter, _allLandedCallback) = (null, null);
        _inputBlock?.Dispose();
        PopupManager.PopupService.SetAllPopupsVisible(true);
        EventBusRaiser.RaiseRewardAnimationToggled(isStarted: false);
        landed?.Invoke();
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
