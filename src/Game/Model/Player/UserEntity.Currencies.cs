/*
 * Changes the player's energy, gems, coins and XP. ChangeCurrency picks the method for a currency.
 * Each one updates the balance, tells the counters that a change is in flight, raises the currency
 * event and saves, and shows the change last, if sendUpdate asks for it. XP takes a longer way
 * through AddXPAndGrantRewards, which can complete a level. Gems and coins are also tallied per
 * level on the board that is shown.
 */
namespace RibbonRoom;

public partial class UserEntity
{
    public void ChangeEnergy(int amount, bool sendUpdate = true)
    {
        // During unlimited energy a spend ends here, without an event, a save or a count in the
        // statistics. Gains still go through.
        if (amount < 0 && UnlimitedEnergyEntity.Active)
            return;
        if (amount > 0)
            LogManager.Log($"Change Energy Default: {amount}");
        // Energy stops at 0: 3 with a change of -5 gives 0.
        Energy = Math.Max(0, Energy + amount);
        CurrentGame.CurrencyCounters?.AddChangeInFlight(CollectableType.Energy, amount);
        EventBusRaiser.RaiseCurrencyChanged((int)CollectableType.Energy, amount, "");
        SavePlayerData();
        if (amount < 0)
        {
            if (ConfigClient.IsTester())
                CurrentGame.Player?.TesterEntity?.AddToCurrentSessionCounter(counts => counts.EnergySpendCount, amount);
            // The event takes the spent amount as a positive number, so a change of -5 is raised
            // as 5.
            EventBus<PlayerDataEvents.EnergyConsume>.Raise(new() { Amount = -amount });
        }
        if (sendUpdate)
            CurrentGame.CurrencyCounters?.ShowEnergyChange(amount);
    }

    public void ChangeGems(int amount, bool sendUpdate = true)
    {
        // The sum has no lower limit here, so whether the player can pay must be settled before
        // the call. The same goes for coins.
        Gem += amount;
        CurrentGame.CurrencyCounters?.AddChangeInFlight(CollectableType.Gem, amount);
        CountGemChangeInLevel(amount);
        LogManager.Log($"ChangeGem, changedGem: {amount}, increasing: {amount > 0} sendUpdate: {sendUpdate}");
        EventBusRaiser.RaiseCurrencyChanged((int)CollectableType.Gem, amount, "");
        if (amount < 0 && ConfigClient.IsTester())
            CurrentGame.Player?.TesterEntity?.AddToCurrentSessionCounter(counts => counts.GemSpendCount, amount);
        SavePlayerData();
        if (sendUpdate)
            CurrentGame.CurrencyCounters?.ShowGemChange(amount);
    }

    public void ChangeCoins(int amount, bool sendUpdate = true, string reason = "")
    {
        Coin += amount;
        CurrentGame.CurrencyCounters?.AddChangeInFlight(CollectableType.Coin, amount);
        CountCoinChangeInLevel(amount);
        LogManager.Log(
            $"ChangeCoin, changedCoin: {amount}, increasing: {amount > 0}, " + $"change trigger: {reason} sendUpdate: {sendUpdate}"
        );
        EventBusRaiser.RaiseCurrencyChanged((int)CollectableType.Coin, amount, reason);
        SavePlayerData();
        if (sendUpdate)
            CurrentGame.CurrencyCounters?.ShowCoinChange(amount);
    }

    /// <returns>True if this completed the level.</returns>
    public bool ChangeXP(int amount, bool sendUpdate = true, string reason = "")
    {
        // Without a level table no XP is added and no event is raised.
        if (CurrentGame.Balance.LevelRewardsConfig?.LevelData is not { } levels)
            return false;
        // This also registers the change in flight and saves, which is why neither is done here as
        // for the other currencies.
        bool completed = AddXPAndGrantRewards(levels, amount);
        LogManager.Log($"ChangeXP, changedXP: {amount}, increasing: {amount > 0}, change trigger: {reason} sendUpdate: {sendUpdate}");
        EventBusRaiser.RaiseCurrencyChanged((int)CollectableType.XP, amount, reason);
        if (sendUpdate)
            CurrentGame.CurrencyCounters?.ShowXPChange(amount);
        return completed;
    }

    /// <summary>Called only by <see cref="Wallet"/>, which also reports the change.</summary>
    /// <returns>True if this completed the level.</returns>
    public bool ChangeCurrency(CollectableType type, int amount, bool sendUpdate, string reason)
    {
        // Only coins and XP pass the reason on; energy and gems raise their event with an empty
        // one. XP alone can return true, since no other currency completes a level.
        switch (type)
        {
            case CollectableType.Energy:
                ChangeEnergy(amount, sendUpdate);
                break;
            case CollectableType.Gem:
                ChangeGems(amount, sendUpdate);
                break;
            case CollectableType.Coin:
                ChangeCoins(amount, sendUpdate, reason);
                break;
            case CollectableType.XP:
                return ChangeXP(amount, sendUpdate, reason);
            default:
                throw new ArgumentOutOfRangeException(nameof(type), type, "Nothing pays this currency");
        }
        return false;
    }

    public void CountGemChangeInLevel(int gemGain)
    {
        // An event board with a running event keeps its own tally. Otherwise gems count for the
        // player's board, and with no board shown they are not counted.
        if (CurrentGame.ShownBoard is { IsEventBoard: true, EventEntity: { } running })
            AddToGainedOrSpent(gemGain, ref running.LevelGemGet, ref running.LevelGemSpend);
        else if (CurrentGame.ShownBoard?.BoardEntity is { } player)
            AddToGainedOrSpent(gemGain, ref player.LevelGemGet, ref player.LevelGemSpend);
    }

    public void CountCoinChangeInLevel(int coinGain)
    {
        // Unlike gems, coins are not counted while an event board is shown.
        if (CurrentGame.ShownBoard is { IsEventBoard: false, BoardEntity: { } player })
            AddToGainedOrSpent(coinGain, ref player.LevelCoinGet, ref player.LevelCoinSpend);
    }

    private static void AddToGainedOrSpent(int change, ref int gained, ref int spent)
    {
        // Both tallies grow upwards: a change of -30 raises spent by 30. A change of 0 leaves both
        // as they are.
        if (change > 0)
            gained += change;
        else
            spent -= change;
    }
}
