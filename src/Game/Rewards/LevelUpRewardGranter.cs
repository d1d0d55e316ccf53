namespace RibbonRoom;

/// <summary>Grants the contents of level-up chests.</summary>
public static class LevelUpRewardGranter
{
    /// <summary>
    /// Grants the currencies as soon as the level is completed. The other contents are granted when the player closes the chest.
    /// </summary>
    public static void GrantCurrencies(LevelUpReward chest, int completedPlayerLevel)
    {
        var reason = $"level_up_{completedPlayerLevel}";
        GrantCurrencies(chest, reason, energyReason: reason, boardWeekWithEnergy: null);
    }

    /// <inheritdoc cref="GrantCurrencies(LevelUpReward, int)"/>
    public static void GrantCurrencies(LevelUpReward chest, BoardWeekEntity boardWeek)
    {
        var reason = $"event_level_up_{boardWeek.Step}";
        // After an event's last level, its own energy can't be used any more.
        var boardWeekWithEnergy = boardWeek.IsAllLevelsCompleted ? null : boardWeek;
        GrantCurrencies(chest, reason, $"{reason}_{BoardWeekHandler.GetEventTag(boardWeek.Index)}", boardWeekWithEnergy);
    }

    private static void GrantCurrencies(LevelUpReward chest, string reason, string energyReason, BoardWeekEntity? boardWeekWithEnergy)
    {
        Wallet.Add(CollectableType.Coin, chest.MaxCoinCount, reason);
        Wallet.Add(CollectableType.Energy, chest.MaxEnergyCount, energyReason, boardWeekWithEnergy);
        Wallet.Add(CollectableType.Gem, chest.MaxGemCount, reason);
    }
}
