/*
 * Applies a change to the player's energy, gems, coins or XP and tells the rest of the game about
 * it. ChangeCurrency picks the method for a currency. Each method changes the amount first and
 * raises its events afterwards, so listeners that read the player data see the new amount. A
 * positive change is a gain and a negative one is spending. Gems and coins are also added to
 * totals for the level on the current board.
 */
namespace RibbonRoom;

/// <summary>Changes how much of each currency the player has. <see cref="Wallet"/> also checks the price and reports the change.</summary>
public static class CurrencyAmounts
{
    extension(UserEntity user)
    {
        // With updatesCounter false, only the ShowAmountChange event is left out; the amount is
        // still changed and saved, and the other events are still raised.
        public void ChangeEnergy(int change, bool updatesCounter = true)
        {
            // While unlimited energy is active, spending ends here: no amount, event, save or
            // tester count follows. Gains still go through.
            if (change < 0 && user.UnlimitedEnergyEntity.Active)
                return;
            // Energy stops at 0, but the events below carry the requested change: with 3 energy, a
            // change of -5 leaves 0 and reports -5.
            user.Energy = Math.Max(0, user.Energy + change);
            if (change > 0)
                LogManager.Log($"Change Energy Default: {change}");
            EventBus<PlayerDataEvents.SavedAmountChanged>.Raise(new(CollectableType.Energy, change));
            // Handlers get the spent amount as a positive number, so -5 arrives as 5.
            if (change < 0)
                NotifyFeatures(nameof(IPlayerActionHandler.OnEnergySpent), feature => feature.OnEnergySpent(-change));
            EventRaiser.RaiseCurrencyChanged((int)CollectableType.Energy, change, "");
            Log.RunAndLogErrors(user.SavePlayerData);
            if (change < 0 && Installation.IsTester())
                CurrentGame.Player?.TesterEntity?.AddToCurrentSessionCounter(counts => counts.EnergySpendCount, change);
            if (updatesCounter)
                EventBus<PlayerDataEvents.ShowAmountChange>.Raise(new(CollectableType.Energy, change));
        }

        public void ChangeGems(int change, bool updatesCounter = true)
        {
            // There is no lower limit as there is for energy: 3 gems and a change of -5 give -2.
            // The price must be checked before this call.
            user.Gem += change;
            Log.RunAndLogErrors(() => AddGemChangeToLevelTotals(change));
            EventBus<PlayerDataEvents.SavedAmountChanged>.Raise(new(CollectableType.Gem, change));
            LogManager.Log($"ChangeGem, changedGem: {change}, increasing: {change > 0} sendUpdate: {updatesCounter}");
            if (change < 0)
                NotifyFeatures(nameof(IPlayerActionHandler.OnGemsSpent), feature => feature.OnGemsSpent(-change));
            EventRaiser.RaiseCurrencyChanged((int)CollectableType.Gem, change, "");
            if (change < 0 && Installation.IsTester())
                CurrentGame.Player?.TesterEntity?.AddToCurrentSessionCounter(counts => counts.GemSpendCount, change);
            Log.RunAndLogErrors(user.SavePlayerData);
            if (updatesCounter)
                EventBus<PlayerDataEvents.ShowAmountChange>.Raise(new(CollectableType.Gem, change));
        }

        public void ChangeCoins(int change, bool updatesCounter = true, string reason = "")
        {
            user.Coin += change;
            Log.RunAndLogErrors(() => AddCoinChangeToLevelTotals(change));
            EventBus<PlayerDataEvents.SavedAmountChanged>.Raise(new(CollectableType.Coin, change));
            LogManager.Log(
                $"ChangeCoin, changedCoin: {change}, increasing: {change > 0}, " + $"change trigger: {reason} sendUpdate: {updatesCounter}"
            );
            // Features hear about coins when they are gained, whereas for energy and gems they
            // hear about spending.
            if (change > 0)
                NotifyFeatures(nameof(IPlayerActionHandler.OnCoinsCollected), feature => feature.OnCoinsCollected(change, reason));
            EventRaiser.RaiseCurrencyChanged((int)CollectableType.Coin, change, reason);
            Log.RunAndLogErrors(user.SavePlayerData);
            if (updatesCounter)
                EventBus<PlayerDataEvents.ShowAmountChange>.Raise(new(CollectableType.Coin, change));
        }

        /// <returns>True if this completed the level.</returns>
        public bool ChangeXP(int change, bool updatesCounter = true, string reason = "")
        {
            // Without level data the XP is dropped: nothing is added, no event is raised, and the
            // level counts as not completed.
            if (CurrentGame.Balance.LevelRewardsConfig?.LevelData is not { } levels)
                return false;
            // Adding XP can also grant level rewards, so these are handled before the XP events
            // below are raised.
            bool completed = user.AddXPAndGrantRewards(levels, change);
            LogManager.Log(
                $"ChangeXP, changedXP: {change}, increasing: {change > 0}, change trigger: {reason} sendUpdate: {updatesCounter}"
            );
            EventRaiser.RaiseCurrencyChanged((int)CollectableType.XP, change, reason);
            if (updatesCounter)
                EventBus<PlayerDataEvents.ShowAmountChange>.Raise(new(CollectableType.XP, change));
            return completed;
        }

        /// <summary>Changes the amount of a currency. Must be called only by <see cref="Wallet"/>, which also reports the change.</summary>
        /// <returns>True if this completed the level.</returns>
        public bool ChangeCurrency(CollectableType currency, int change, bool updatesCounter, string reason)
        {
            // Stays false for energy, gems and coins, since only XP can complete a level.
            var isLevelCompleted = false;
            switch (currency)
            {
                case CollectableType.Energy:
                    user.ChangeEnergy(change, updatesCounter);
                    break;
                case CollectableType.Gem:
                    user.ChangeGems(change, updatesCounter);
                    break;
                case CollectableType.Coin:
                    user.ChangeCoins(change, updatesCounter, reason);
                    break;
                case CollectableType.XP:
                    isLevelCompleted = user.ChangeXP(change, updatesCounter, reason);
                    break;
                // An unsupported currency throws before anything has changed, so a new currency
                // needs its own case above.
                default:
                    throw new ArgumentOutOfRangeException(nameof(currency), currency, "Nothing pays this currency");
            }
            return isLevelCompleted;
        }
    }

    /// <summary>
    /// Does nothing if no features are running.
    /// </summary>
    private static void NotifyFeatures(string methodName, Action<IPlayerActionHandler> notify) =>
        CurrentGame.RunningFeatures?.NotifyFeatures(methodName, notify);

    // Gems and coins belong to the player, but reports count them for the level that is being played: the player's or that of the event.
    private static void AddGemChangeToLevelTotals(int gemChange)
    {
        // An event board with an event entity counts gems for the event. Any other board uses its
        // player save, and without a board nothing is counted.
        if (CurrentGame.View?.Board is { IsEventBoard: true, EventEntity: { } running })
            AddToGainedOrSpent(gemChange, ref running.LevelGemGet, ref running.LevelGemSpend);
        else if (CurrentGame.View?.Board?.PlayerSave is { } player)
            AddToGainedOrSpent(gemChange, ref player.LevelGemGet, ref player.LevelGemSpend);
    }

    private static void AddCoinChangeToLevelTotals(int coinChange)
    {
        // Coins are counted only on a board that is not an event board; on an event board neither
        // total changes.
        if (CurrentGame.View?.Board is { IsEventBoard: false, PlayerSave: { } player })
            AddToGainedOrSpent(coinChange, ref player.LevelCoinGet, ref player.LevelCoinSpend);
    }

    private static void AddToGainedOrSpent(int change, ref int gained, ref int spent)
    {
        // Both totals grow as positive numbers: a change of -5 raises spent from 10 to 15. A
        // change of 0 takes the second branch and has no effect.
        if (change > 0)
            gained += change;
        else
            spent -= change;
    }
}
