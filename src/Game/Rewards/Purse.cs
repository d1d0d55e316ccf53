namespace VevazAzovaz.Rewards;

/// <summary>
/// The one way in and out for coins, gems, energy and experience. A change is in the record, tallied and reported when the call
/// returns, and saved with the rest of the record. Whatever has a price, asks here.
/// </summary>
/// <remarks>
/// Energy lies in two purses: the player's own, and that of a board event with energy of its own. Name the event's turn to mean the
/// latter; a turn that lives on the player's energy leads to hers.
/// </remarks>
public static class Purse
{
    private static UserEntity User => Live.Player!.User;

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
    /// <param name="turn">The board event whose energy is meant.</param>
    /// <param name="atOnce">Nothing flies: the counter follows now.</param>
    public static void Gain(CollectableType currency, int amount, string reason, EventEntity? turn = null, bool atOnce = false)
    {
        if (amount <= 0)
            return;
        Change(currency, amount, reason, turn, atOnce);
        if (reason == "")
            return;
        if (currency == CollectableType.Energy)
            EventBus<FirebaseEvent.EnergyGet>.Raise(new(Live.Player!, amount, reason, turn));
        else if (currency == CollectableType.Gem)
            EventBusRaiser.FirebaseGemGet(Live.Player!, amount, reason);
    }

    /// <summary>Takes a price, or nothing if there is too little.</summary>
    /// <param name="reason">What was bought, as reports name it.</param>
    /// <param name="turn">The board event whose energy is meant.</param>
    /// <param name="hasLeftCounter">The price has flown out of its counter already.</param>
    /// <returns>Whether it was paid.</returns>
    public static bool Spend(CollectableType currency, int price, string reason, EventEntity? turn = null, bool hasLeftCounter = false)
    {
        if (!Holds(currency, price, turn))
            return false;
        Change(currency, -price, reason, turn, !hasLeftCounter);
        if (currency == CollectableType.Gem)
            EventBus<FirebaseEvent.GemSpend>.Raise(new(Live.Player!, price, reason));
        return true;
    }

    private static void Change(CollectableType currency, int change, string reason, EventEntity? turn, bool atOnce)
    {
        switch (currency)
        {
            case CollectableType.Energy when turn != null:
                turn.ChangeEnergy(change, atOnce, true);
                break;
            case CollectableType.Energy:
                User.ChangeEnergy(change, atOnce);
                break;
            case CollectableType.Gem:
                User.ChangeGem(change, atOnce);
                break;
            case CollectableType.Coin:
                User.ChangeCoin(change, atOnce, true, reason);
                break;
            case CollectableType.XP:
                User.ChangeXP(change, atOnce, true, reason);
                break;
        }
    }
}
