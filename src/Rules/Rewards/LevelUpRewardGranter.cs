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
        GrantCurrencies(chest, reason, $"{reason}_{BoardWeekConfig.GetEventTag(boardWeek.Index)}", boardWeekWithEnergy);
    }

    /// <summary>Grants everything that the chest contains besides currencies.</summary>
    /// <param name="addWonItem">Adds an item to the won items of the board whose level is completed.</param>
    /// <param name="runStep">See <see cref="SaveChanges.ChangeDespiteErrors"/>.</param>
    public static void GrantItemsBoostersAndUnlimitedEnergy(
        LevelUpReward? chest,
        Action<LevelUpItemReward> addWonItem,
        string boosterReason,
        Action<Action> runStep
    )
    {
        foreach (var item in chest?.Rewards ?? [])
            runStep(() => addWonItem(item));
        runStep(() => GrantUnlimitedEnergy(chest));
        runStep(() => GrantBoosters(chest, boosterReason));
    }

    private static void GrantUnlimitedEnergy(LevelUpReward? chest)
    {
        int energyLevel = chest?.UnlimitedEnergyLevel ?? 0;
        var unlimitedEnergyMs = CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel.GetValueOrDefault(energyLevel);
        if (unlimitedEnergyMs > 0)
            CurrentGame.Player!.ExtendUnlimitedEnergy(unlimitedEnergyMs);
    }

    public static void GrantBoosters(LevelUpReward? chest, string reason)
    {
        var player = CurrentGame.Player!;
        foreach (var booster in chest?.Boosters ?? [])
        {
            var doesBoosterExist = player.User.Boosters.Exists(saved => saved.ID == booster.ID);
            if (doesBoosterExist)
                player.User.ChangeBoosterCount(booster.ID, booster.Amount, reason);
        }
    }

    private static void GrantCurrencies(LevelUpReward chest, string reason, string energyReason, BoardWeekEntity? boardWeekWithEnergy)
    {
        var wallet = CurrentGame.Player!.Wallet;
        wallet.Add(CollectableType.Coin, chest.MaxCoinCount, reason);
        wallet.Add(CollectableType.Energy, chest.MaxEnergyCount, energyReason, boardWeekWithEnergy);
        wallet.Add(CollectableType.Gem, chest.MaxGemCount, reason);
    }
}
