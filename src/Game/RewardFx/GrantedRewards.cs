namespace RibbonRoom;

/// <summary>
/// Rewards that are already saved but not shown yet. The counters change when the rewards fly to them, so call <see cref="FlyToCounters"/>
/// or <see cref="ShowThenFly"/>.
/// </summary>
public sealed class GrantedRewards(params IEnumerable<RewardEntry> prizes)
{
    private bool _isQueuedForFlight;

    /// <summary>The granted rewards, with their final amounts. Equal rewards are added up.</summary>
    public IReadOnlyList<RewardEntry> Rewards { get; } = prizes.CombineEqualRewards();

    /// <summary>Combines several grants, so that they are shown together.</summary>
    public static GrantedRewards CombineGrantedRewards(IEnumerable<GrantedRewards> grants) =>
        new(grants.SelectMany(grant => grant.Rewards));

    private static RewardFlights RewardFlights => GameRoot.Instance!.RewardFlights;

    /// <summary>Lets the rewards appear in the centre of the screen and fly to their counters.</summary>
    /// <param name="onAllLanded">Called once when all rewards have landed.</param>
    public void FlyToCounters(Action? onAllLanded = null, bool allowsPlayerInput = false)
    {
        QueueForFlight();
        FlyQueuedRewards(onAllLanded, allowsPlayerInput);
    }

    /// <summary>Adds the rewards to the next flight, which starts when the popup calls <see cref="FlyQueuedRewards"/>.</summary>
    public void QueueForFlight()
    {
        if (!_isQueuedForFlight)
            RewardFlights.QueueRewards(Rewards);
        _isQueuedForFlight = true;
    }

    /// <summary>Waits until the player is idle and no popup is open, then shows the rewards.</summary>
    public async Task ShowWhenPlayerIsIdle(RewardPresentationOptions options)
    {
        if (Rewards.Count == 0)
            return;
        await Async.WaitUntil(
            () => IAPController.CanGrantPurchases() && ScreenIdleCheck.IsScreenIdleWithoutPopup,
            GameRoot.Instance.DestroyToken
        );
        ShowThenFly(options);
    }

    /// <summary>Shows the rewards above an open popup. They fly later, when the popup calls <see cref="FlyQueuedRewards"/>.</summary>
    public Task ShowAndQueueForFlight(RewardPresentationOptions options, CancellationToken cancellationToken)
    {
        QueueForFlight();
        if (!HasRewardsToShow(options))
            return Task.CompletedTask;
        RewardPresentationOpener.OpenRewardPresentation(Rewards, options, () => { });
        return Async.WaitUntil(() => !PopupManager.IsPopupActive<RewardPresentationPopup>(), cancellationToken);
    }

    /// <summary>Starts the flight of all queued rewards.</summary>
    /// <inheritdoc cref="FlyToCounters"/>
    public static void FlyQueuedRewards(Action? onAllLanded = null, bool allowsPlayerInput = false) =>
        RewardFlights.FlyQueuedRewards(onAllLanded, allowsPlayerInput || onAllLanded == null);

    /// <summary>Shows the rewards on a separate screen. They fly when the player closes it.</summary>
    /// <param name="onAllLanded">Called once when all rewards have landed.</param>
    public void ShowThenFly(RewardPresentationOptions? options = null, Action? onClosed = null, Action? onAllLanded = null)
    {
        bool isFinished = false;
        try
        {
            if (HasRewardsToShow(options))
                RewardPresentationOpener.OpenRewardPresentation(Rewards, options ?? new(), FinishShow);
            else
                FinishShow();
        }
        catch (Exception failure)
        {
            // The caller waits for the end of the presentation, so it must also end if it has failed.
            Log.Exception(failure);
            FinishShow();
        }

        void FinishShow()
        {
            if (isFinished)
                return;
            isFinished = true;
            Log.RunAndLogErrors(onClosed);
            FlyToCounters(onAllLanded);
        }
    }

    private bool HasRewardsToShow(RewardPresentationOptions? options) => Rewards.Count > 0 || options?.RewardsForDisplayOnly.Count > 0;
}
