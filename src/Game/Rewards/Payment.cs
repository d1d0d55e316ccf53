namespace VevazAzovaz.Rewards;

/// <summary>
/// A reward that has been paid and not yet been shown. Until it is, the counters stay as they were:
/// let it <see cref="Fly"/>, or <see cref="Show"/> it, which lets it fly afterwards.
/// </summary>
public sealed class Payment(IReadOnlyList<IEpisodeReward> rewards)
{
    private bool _isShown;

    /// <summary>What was paid, with the amounts as they were drawn.</summary>
    public IReadOnlyList<IEpisodeReward> Rewards => rewards;

    private static MasterAnimationController Flights => MasterController.Instance!.MasterAnimationController;

    /// <summary>The rewards appear in the middle of the screen and fly to where they are kept.</summary>
    /// <param name="landed">Runs once, when the last has landed.</param>
    public void Fly(Action? landed = null)
    {
        if (!_isShown)
            Flights.AddItemsToWaitingAnimationList(rewards);
        _isShown = true;
        Flights.AnimateWaitingRewards(callback: landed ?? (() => PopupManager.InvokePopups()));
    }

    /// <summary>Celebrates the rewards on a screen of their own. When the player has tapped it away, they fly.</summary>
    /// <param name="closed">Runs once, as the show closes.</param>
    /// <param name="landed">Runs once, when the last has landed.</param>
    public void Show(RewardsLook? look = null, Action? closed = null, Action? landed = null) =>
        RewardsShowAreaRaiser.Raise(rewards, look ?? new(), () =>
        {
            closed?.Invoke();
            Fly(landed);
        });
}
