namespace RibbonRoom;

/// <summary>
/// A reward that has been paid and not yet been shown. Until it is, the counters stay as they were:
/// let it <see cref="Fly"/>, or <see cref="Show"/> it, which lets it fly afterwards.
/// </summary>
public sealed class GrantedRewards(params IEnumerable<RewardEntry> prizes)
{
    private bool _isShown;

    /// <summary>What was paid, with the amounts as they were drawn. Equal things are added up.</summary>
    public IReadOnlyList<RewardEntry> Prizes { get; } = prizes.AddUp();

    /// <summary>Several payments that are shown as one.</summary>
    public static GrantedRewards Join(IEnumerable<GrantedRewards> payments) => new(payments.SelectMany(payment => payment.Prizes));

    private static RewardFlights Flights => MasterController.Instance!.Flights;

    /// <summary>The rewards appear in the middle of the screen and fly to where they are kept.</summary>
    /// <param name="landed">Runs once, when the last has landed.</param>
    /// <param name="letsPlay">The player need not wait for that.</param>
    public void Fly(Action? landed = null, bool letsPlay = false)
    {
        Keep();
        FlyKept(landed, letsPlay);
    }

    /// <summary>It flies with whatever else waits, when the popup calls <see cref="FlyKept"/> as it closes.</summary>
    public void Keep()
    {
        if (!_isShown)
            Flights.Keep(Prizes);
        _isShown = true;
    }

    /// <summary>For what was paid while the player was busy with something else: it is shown as soon as nothing lies over the screen.</summary>
    public async Task ShowWhenFree(RewardsShowOptions look)
    {
        if (Prizes.Count == 0)
            return;
        await Async.Until(() => IAPController.IsReadyToGrant() && PlayerActivity.IsFree, MasterController.Instance.Life);
        Show(look);
    }

    /// <summary>
    /// Celebrates the rewards over an open popup. When the player has tapped the show away they stay, until the popup calls
    /// <see cref="FlyKept"/> as it closes.
    /// </summary>
    /// <returns>Ends with the show.</returns>
    public Task ShowAndKeep(RewardsShowOptions look, CancellationToken life)
    {
        Keep();
        if (!HasShow(look))
            return Task.CompletedTask;
        RewardsShowAreaRaiser.Raise(Prizes, look, () => { });
        return Async.Until(() => !PopupManager.IsPopupActive<RewardsShowAreaPopup>(), life);
    }

    /// <summary>Sends all that was kept on its way.</summary>
    /// <inheritdoc cref="Fly"/>
    public static void FlyKept(Action? landed = null, bool letsPlay = false) => Flights.Fly(landed, letsPlay || landed == null);

    /// <summary>Celebrates the rewards on a screen of their own. When the player has tapped it away, they fly.</summary>
    /// <param name="closed">Runs once, as the show closes.</param>
    /// <param name="landed">Runs once, when the last has landed.</param>
    public void Show(RewardsShowOptions? look = null, Action? closed = null, Action? landed = null)
    {
        if (HasShow(look))
            RewardsShowAreaRaiser.Raise(Prizes, look ?? new(), Close);
        else
            Close();

        void Close()
        {
            closed?.Invoke();
            Fly(landed);
        }
    }

    private bool HasShow(RewardsShowOptions? look) => Prizes.Count > 0 || look?.Keepsakes.Count > 0;
}
