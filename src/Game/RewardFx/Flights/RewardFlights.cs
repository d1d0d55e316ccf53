namespace RibbonRoom;

/// <summary>Shows granted rewards as flights to their counters and buttons, one group after the other.</summary>
public sealed partial class RewardFlights : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    private readonly List<RewardEntry> _queuedRewards = [];

    /// <summary>The group that is flying now. When it has landed, the next group starts.</summary>
    private RewardFlightGroup? _currentFlightGroup;
    private Action? _allLandedCallback;

    /// <summary>The input block of all flights. It ends when the last reward has landed.</summary>
    private InputBlock? _inputBlock;

    public RewardAnimationConfig RewardAnimationConfig { get; } = RewardAnimationConfig.Load();
    public RewardFlightTargets FlightTargets { get; } = new();

    public bool AreRewardsFlying => _currentFlightGroup is not null;

    private static bool IsHomeScreenShown => !CurrentGame.IsBoardShown;

    public static RewardFlights Create(Node parent) => new Node(nameof(RewardFlights), parent).AddComponent<RewardFlights>();

    /// <summary>Starts the flight of all queued rewards.</summary>
    /// <param name="onAllLanded">Called once when all rewards have landed.</param>
    /// <param name="allowsPlayerInput">False if the player must wait until all rewards have landed.</param>
    public void FlyQueuedRewards(Action? onAllLanded = null, bool allowsPlayerInput = true)
    {
        _allLandedCallback += onAllLanded;
        try
        {
            if (AreRewardsFlying || _queuedRewards.Count > 0)
                BlockActionsDuringFlight(allowsPlayerInput);
            if (!AreRewardsFlying)
                FlyNextRewardGroup(delaySeconds: 0);
        }
        catch (Exception failure)
        {
            // The rewards are already saved. The game must not wait for a flight that has not started.
            Log.Exception(failure);
            var callback = _allLandedCallback;
            DiscardFlights();
            Log.RunAndLogErrors(callback);
        }
    }

    private void DiscardFlights()
    {
        foreach (var reward in _queuedRewards)
        {
            if (reward.Kind == RewardKind.Collectable && CurrencyKind.FindById(reward.Id) is { } currency)
                CurrentGame.CurrencyCounters?.AddRewardOfCanceledFlight(currency, reward.Amount);
        }
        _queuedRewards.Clear();
        _currentFlightGroup = null;
        _allLandedCallback = null;
        _animationAreaSetByCaller = null;
        _inputBlock?.Dispose();
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (AreRewardsFlying)
            DiscardFlights();
    }

    protected override void UpdateEveryFrame() => CorrectWrongCounters();

    /// <summary>
    /// Blocks the input during the flight. The player can usually continue, and must wait only if the caller requires it, if a popup is
    /// open, or if a tutorial or discovery box follows.
    /// </summary>
    private void BlockActionsDuringFlight(bool allowsPlayerInput)
    {
        using var previousBlock = _inputBlock;
        bool isPlayerBlocked = previousBlock is { HasEnded: false, BlocksOnlyAutomaticActions: false };
        bool mustPlayerWait =
            !allowsPlayerInput || isPlayerBlocked || PopupManager.IsAnyPopupActive() || ReturnToHomeScreenSequence.MustPlayerWait;
        _inputBlock = mustPlayerWait ? InputBlocker.Block(this) : InputBlocker.BlockAutomaticActions(this);
    }

    private void FlyNextRewardGroup(float delaySeconds)
    {
        if (_queuedRewards.Count == 0)
        {
            OnAllRewardsLanded();
            return;
        }
        var rewards = TakeRewardsOfNextGroup();
        var flightGroup = CreateFlightGroup();
        _currentFlightGroup = flightGroup;
        for (int i = 0; i < rewards.Count; i++)
        {
            int index = i;
            float delay = delaySeconds;
            Log.RunAndLogErrors(() =>
                StartRewardFlight(rewards[index], RewardFlightStartPositions.GetStartPosition(index, rewards), delay, flightGroup)
            );
            delaySeconds += RewardAnimationConfig.RewardSortingInterval;
        }
        flightGroup.FinishAddingFlights();
    }

    private RewardFlightGroup CreateFlightGroup()
    {
        RewardFlightGroup? flightGroup = null;
        flightGroup = new(() =>
        {
            // Ignores landings of flights that were discarded meanwhile.
            bool wereFlightsDiscarded = _currentFlightGroup != flightGroup;
            if (!wereFlightsDiscarded)
                FlyNextRewardGroup(RewardAnimationConfig.RewardTierInterval);
        });
        return flightGroup;
    }

    private void OnAllRewardsLanded()
    {
        var onAllLanded = _allLandedCallback;
        _currentFlightGroup = null;
        _allLandedCallback = null;
        _inputBlock?.Dispose();
        Log.RunAndLogErrors(() => PopupManager.PopupStack.SetAllPopupsVisible(true));
        Log.RunAndLogErrors(() => EventRaiser.RaiseRewardAnimationStartedOrEnded(isPlaying: false));
        onAllLanded?.Invoke();
    }

    private void CorrectWrongCounters()
    {
        if (GameRoot.Instance is not { PlayerSave: not null } gameRoot)
            return;
        bool areRewardsPending =
            AreRewardsFlying
            || FlyingObject.FlyingObjectCount > 0
            || _queuedRewards.Count > 0
            || gameRoot.PendingLevelUpRewards.ArePending
            || !ScreenIdleCheck.IsScreenIdleWithoutPopup;
        gameRoot.CurrencyCounters.CorrectWrongCounters(areRewardsPending, Time.DeltaSeconds);
    }
}
