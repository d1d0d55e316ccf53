namespace RibbonRoom;

/// <summary>
/// The one way in and out for coins, gems, energy and experience. A change is in the record, tallied and reported when the call
/// returns, and saved with the rest of the record. Whatever has a price, asks here.
/// </summary>
/// <remarks>
/// Energy lies in two purses: the player's own, and that of a board week with energy of its own. Name the event's turn to mean the
/// latter; a turn that lives on the player's energy leads to hers.
/// </remarks>
public static class Wallet
{
    private static UserEntity User => CurrentGame.Player!.User;

    /// <summary>Whether a price could be paid.</summary>
    public static bool CanAfford(CollectableType currency, int price, EventEntity? boardWeek = null) =>
        price <= 0
        || currency switch
        {
            CollectableType.Energy when boardWeek is { UseDefaultEnergy: false } => boardWeek.SpecialEnergy >= price,
            CollectableType.Energy => User.UnlimitedEnergyEntity.Active || User.Energy >= price,
            CollectableType.Gem => User.Gem >= price,
            CollectableType.Coin => User.Coin >= price,
            _ => false,
        };

    /// <summary>Pays in. The counter follows as the pieces land that show it.</summary>
    /// <param name="reason">What paid it, as reports name it. Without one nothing is reported.</param>
    /// <param name="boardWeek">The board week whose energy is meant.</param>
    /// <param name="updatesCounterNow">Nothing flies: the counter follows now.</param>
    /// <returns>Whether that completed the level, which only experience does.</returns>
    public static bool Add(
        CollectableType currency,
        int amount,
        string reason,
        EventEntity? boardWeek = null,
        bool updatesCounterNow = false
    ) => Add(currency, amount, [(reason, amount)], boardWeek, updatesCounterNow, reason);

    /// <summary>Pays in what was merged from several sources; each is reported with its share.</summary>
    /// <inheritdoc cref="Add(CollectableType, int, string, EventEntity?, bool)"/>
    public static bool Add(CollectableType currency, int amount, (string Reason, float Share)[] reasons, EventEntity? boardWeek) =>
        Add(currency, amount, reasons, boardWeek, updatesCounterNow: false, "");

    /// <summary>Energy that has come back with time. Nobody paid it, so no report names it.</summary>
    public static void AddRegeneratedEnergy(int energy, EventEntity? boardWeek = null)
    {
        Add(CollectableType.Energy, energy, "", boardWeek, updatesCounterNow: true);
        EventBus<EntityUpdateEvents.EnergyRegained>.Raise(new(energy, boardWeek));
    }

    /// <summary>Takes a price, or nothing if there is too little.</summary>
    /// <param name="reason">What was bought, as reports name it.</param>
    /// <param name="boardWeek">The board week whose energy is meant.</param>
    /// <param name="isCounterUpdated">The price has flown out of its counter already.</param>
    /// <returns>Whether it was paid.</returns>
    public static bool TrySpend(
        CollectableType currency,
        int price,
        string reason,
        EventEntity? boardWeek = null,
        bool isCounterUpdated = false
    )
    {
        if (!CanAfford(currency, price, boardWeek))
            return false;
        ChangeBalance(currency, -price, reason, boardWeek, !isCounterUpdated);
        if (currency == CollectableType.Gem)
            EventBus<ReportEvents.GemsSpent>.Raise(new(CurrentGame.Player!, price, reason));
        else if (currency == CollectableType.Coin && price > 0)
            EventBus<ReportEvents.CoinsSpent>.Raise(new(CurrentGame.Player!, price, reason));
        return true;
    }

    private static bool Add(
        CollectableType currency,
        int amount,
        (string Reason, float Share)[] reasons,
        EventEntity? boardWeek,
        bool updatesCounterNow,
        string counterReason
    )
    {
        // A level that is full already is completed by whatever comes next, be it nothing.
        if (amount < 0 || (amount == 0 && currency != CollectableType.XP))
            return false;
        bool completesLevel = ChangeBalance(currency, amount, counterReason, boardWeek, updatesCounterNow);
        foreach (var (reason, share) in reasons.Where(source => source is { Reason: not "", Share: > 0 }))
            ReportGain(currency, share, reason, boardWeek);
        return completesLevel;
    }

    private static bool ChangeBalance(CollectableType currency, int change, string reason, EventEntity? boardWeek, bool updatesCounterNow)
    {
        if (currency != CollectableType.Energy || boardWeek == null)
            return User.ChangeCurrency(currency, change, updatesCounterNow, reason);
        boardWeek.ChangeEnergy(change, updatesCounterNow);
        return false;
    }

    private static void ReportGain(CollectableType currency, float amount, string reason, EventEntity? boardWeek)
    {
        var player = CurrentGame.Player!;
        switch (currency)
        {
            case CollectableType.Energy:
                EventBus<ReportEvents.EnergyReceived>.Raise(new(player, amount, reason, boardWeek));
                break;
            case CollectableType.Gem:
                EventBus<ReportEvents.GemsReceived>.Raise(new(player, amount, reason));
                break;
            case CollectableType.Coin:
                EventBus<ReportEvents.CoinsReceived>.Raise(new(player, amount, reason));
                break;
            case CollectableType.XP:
                EventBus<ReportEvents.XpReceived>.Raise(new(player, amount, reason));
                break;
        }
    }
}
