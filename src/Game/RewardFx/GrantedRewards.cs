namespace RibbonRoom;

/// <summary>
/// A reward that has been paid and not yet been shown. Until it is, the counters stay as they were:
/// let it <see cref="FlyToCounters"/>, or <see cref="ShowThenFly"/> it, which lets it fly afterwards.
/// </summary>
public sealed class GrantedRewards(params IEnumerable<RewardEntry> prizes)
{
    private bool _isQueuedForFlight;

    /// <summary>What was paid, with the amounts as they were drawn. Equal things are added up.</summary>
    public IReadOnlyList<RewardEntry> Rewards { get; } = prizes.MergeEqualEntries();

    /// <summary>Several payments that are shown as one.</summary>
    public static GrantedRewards Combine(IEnumerable<GrantedRewards> grants) => new(grants.SelectMany(payment => payment.Rewards));

    private static RewardFlights RewardFlights => MasterController.Instance!.RewardFlights;

    /// <summary>The rewards appear in the middle of the screen and fly to where they are kept.</summary>
    /// <param name="onAllLanded">Runs once, when the last has landed.</param>
    /// <param name="allowsPlayerInput">The player need not wait for that.</param>
    public void FlyToCounters(Action? onAllLanded = null, bool allowsPlayerInput = false)
    {
        QueueForFlight();
        FlyQueuedRewards(onAllLanded, allowsPlayerInput);
    }

    /// <summary>It flies with whatever else waits, when the popup calls <see cref="FlyQueuedRewards"/> as it closes.</summary>
    public void QueueForFlight()
    {
        if (!_isQueuedForFlight)
            RewardFlights.QueueRewards(Rewards);
        _isQueuedForFlight = true;
    }

    /// <summary>For what was paid while the player was busy with something else: it is shown as soon as nothing lies over the screen.</summary>
    public async Task ShowWhenPlayerIsIdle(RewardsShowOptions options)
    {
        if (Rewards.Count == 0)
            return;
        await Async.WaitUntil(
            () => IAPController.CanGrantPurchases() && PlayerActivity.IsIdleWithoutPopup,
            MasterController.Instance.DestroyToken
        );
        ShowThenFly(options);
    }

    /// <summary>
    /// Celebrates the rewards over an open popup. When the player has tapped the show away they stay, until the popup calls
    /// <see cref="FlyQueuedRewards"/> as it closes.
    /// </summary>
    /// <returns>Ends with the show.</returns>
    public Task ShowAndQueueForFlight(RewardsShowOptions options, CancellationToken cancellationToken)
    {
        QueueForFlight();
        if (!HasRewardsToShow(options))
            return Task.CompletedTask;
        RewardsShowOpener.OpenRewardsShow(Rewards, options, () => { });
        return Async.WaitUntil(() => !PopupManager.IsPopupActive<RewardsShowPopup>(), cancellationToken);
    }

    /// <summary>Sends all that was kept on its way.</summary>
    /// <inheritdoc cref="FlyToCounters"/>
    public static void FlyQueuedRewards(Action? onAllLanded = null, bool allowsPlayerInput = false) =>
        RewardFlights.FlyQueuedRewards(onAllLanded, allowsPlayerInput || onAllLanded == null);

    /// <summary>Celebrates the rewards on a screen of their own. When the player has tapped it away, they fly.</summary>
    /// <param name="onClosed">Runs once, as the show closes.</param>
    /// <param name="onAllLanded">Runs once, when the last has landed.</param>
    public void ShowThenFly(RewardsShowOptions? options = null, Action? onClosed = null, Action? onAllLanded = null)
    {
        if (HasRewardsToShow(options))
            RewardsShowOpener.OpenRewardsShow(Rewards, options ?? new(), Close);
        else
            Close();

        void Close()
        {
            onClosed?.Invoke();
            FlyToCounters(onAllLanded);
        }
    }

    private bool HasRewardsToShow(RewardsShowOptions? options) => Rewards.Count > 0 || options?.DisplayOnlyRewards.Count > 0;
}
