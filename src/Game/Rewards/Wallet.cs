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
    public static bool Holds(CollectableType currency, int price, EventEntity? turn = null) =>
        price <= 0
        || currency switch
        {
            CollectableType.Energy when turn is { UseDefaultEnergy: false } => turn.SpecialEnergy >= price,
            CollectableType.Energy => User.UnlimitedEnergyEntity.Active || User.Energy >= price,
            CollectableType.Gem => User.Gem >= price,
            CollectableType.Coin => User.Coin >= price,
            _ => false,
        };

    /// <summary>Pays in. The counter follows as the pieces land that show it.</summary>
    /// <param name="reason">What paid it, as reports name it. Without one nothing is reported.</param>
    /// <param name="turn">The board week whose energy is meant.</param>
    /// <param name="atOnce">Nothing flies: the counter follows now.</param>
    /// <returns>Whether that completed the level, which only experience does.</returns>
    public static bool Gain(CollectableType currency, int amount, string reason, EventEntity? turn = null, bool atOnce = false) =>
        Gain(currency, amount, [(reason, amount)], turn, atOnce, reason);

    /// <summary>Pays in what was merged from several sources; each is reported with its share.</summary>
    /// <inheritdoc cref="Gain(CollectableType, int, string, EventEntity?, bool)"/>
    public static bool Gain(CollectableType currency, int amount, (string Reason, float Share)[] reasons, EventEntity? turn) =>
        Gain(currency, amount, reasons, turn, atOnce: false, "");

    /// <summary>Energy that has come back with time. Nobody paid it, so no report names it.</summary>
    public static void Regain(int energy, EventEntity? turn = null)
    {
        Gain(CollectableType.Energy, energy, "", turn, atOnce: true);
        EventBus<EntityUpdateEvent.EnergyRegain>.Raise(new(energy, turn));
    }

    /// <summary>Takes a price, or nothing if there is too little.</summary>
    /// <param name="reason">What was bought, as reports name it.</param>
    /// <param name="turn">The board week whose energy is meant.</param>
    /// <param name="hasLeftCounter">The price has flown out of its counter already.</param>
    /// <returns>Whether it was paid.</returns>
    public static bool Spend(CollectableType currency, int price, string reason, EventEntity? turn = null, bool hasLeftCounter = false)
    {
        if (!Holds(currency, price, turn))
            return false;
        Change(currency, -price, reason, turn, !hasLeftCounter);
        if (currency == CollectableType.Gem)
            EventBus<ReportEvent.GemSpend>.Raise(new(CurrentGame.Player!, price, reason));
        else if (currency == CollectableType.Coin && price > 0)
            EventBus<ReportEvent.CoinSpend>.Raise(new(CurrentGame.Player!, price, reason));
        return true;
    }

    private static bool Gain(
        CollectableType currency,
        int amount,
        (string Reason, float Share)[] reasons,
        EventEntity? turn,
        bool atOnce,
        string trigger
    )
    {
        // A level that is full already is completed by whatever comes next, be it nothing.
        if (amount < 0 || (amount == 0 && currency != CollectableType.XP))
            return false;
        bool completesLevel = Change(currency, amount, trigger, turn, atOnce);
        foreach (var (reason, share) in reasons.Where(source => source is { Reason: not "", Share: > 0 }))
            Report(currency, share, reason, turn);
        return completesLevel;
    }

    private static bool Change(CollectableType currency, int change, string trigger, EventEntity? turn, bool atOnce)
    {
        if (currency != CollectableType.Energy || turn == null)
            return User.ChangeCurrency(currency, change, atOnce, trigger);
        turn.ChangeEnergy(change, atOnce);
        return false;
    }

    private static void Report(CollectableType currency, float amount, string reason, EventEntity? turn)
    {
        var player = CurrentGame.Player!;
        switch (currency)
        {
            case CollectableType.Energy:
                EventBus<ReportEvent.EnergyGet>.Raise(new(player, amount, reason, turn));
                break;
            case CollectableType.Gem:
                EventBus<ReportEvent.GemGet>.Raise(new(player, amount, reason));
                break;
            case CollectableType.Coin:
                EventBus<ReportEvent.CoinGet>.Raise(new(player, amount, reason));
                break;
            case CollectableType.XP:
                EventBus<ReportEvent.XPGet>.Raise(new(player, amount, reason));
                break;
        }
    }
}
