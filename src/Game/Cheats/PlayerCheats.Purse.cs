/*
 * Changes the player's coins, gems, energy and boosters, and clears the rewards above the board.
 * Amounts are differences, so a reset passes the negated balance: with 250 coins, the change is
 * -250. An event can have a second store of energy, and EventWithOwnEnergy decides whether that
 * one is involved.
 */
namespace VevazAzovaz.Cheats;

// What the player owns. The counters follow at once.
public static partial class PlayerCheats
{
    /// <summary>
    /// Null if no board is shown, if the board has no event, or if its event uses the default
    /// energy. Callers then touch only the user's own energy.
    /// </summary>
    private static EventEntity? EventWithOwnEnergy => Live.ShownBoard?.EventEntity is { UseDefaultEnergy: false } running ? running : null;

    [Cheat("Gives or takes coins")]
    public static void CoinChange(int amount) => User.ChangeCoin(amount, triggerName: Trigger);

    [Cheat("Takes all coins")]
    public static void CoinReset() => CoinChange(-User.Coin);

    [Cheat("Gives or takes gems")]
    public static void GemChange(int amount) => User.ChangeGem(amount);

    [Cheat("Takes all gems")]
    public static void GemReset() => GemChange(-User.Gem);

    [Cheat("Gives or takes energy; on an event's board with energy of its own, of both kinds")]
    public static void EnergyChange(int amount)
    {
        User.ChangeEnergy(amount);
        EventWithOwnEnergy?.ChangeEnergy(amount, true, true);
    }

    [Cheat("Takes all energy of the board that is shown")]
    public static void EnergyReset()
    {
        // Only one store is emptied here, while EnergyChange changes both on such a board.
        if (EventWithOwnEnergy is { } running)
            running.ChangeEnergy(-running.GetSpecialEnergy(), true, true);
        else
            User.ChangeEnergy(-User.Energy);
    }

    [Cheat("Gives or takes boosters; ID: 1 scissors, 2 wand, 3 charger, 4 target")]
    public static void BoosterChange(int id, int amount)
    {
        // IDs count from 1: with 4 boosters, 0 and 5 are refused.
        if (id < 1 || id > User.Boosters.Count)
            throw new CheatRefusedException($"There is no booster {id}");
        User.ChangeBooster(id, amount, Trigger);
        EventBusRaiser.BoardUpdateUIBooster();
    }

    [Cheat("Takes the items that wait above the board")]
    public static void ResetRewardsArea()
    {
        User.RemoveAllActiveRewards();
        User.SaveBoard();
        EventBusRaiser.RewardAreaUIUpdate();
    }
}
