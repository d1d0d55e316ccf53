namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>Grants the rewards of a completed task.</summary>
    /// <returns>True if this completed the level.</returns>
    public bool GrantTaskRewards(CustomerTask task)
    {
        string itemReason,
            gemReason,
            reason;
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
        {
            itemReason = "time_limited_task";
            reason = $"{itemReason}_{CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity?.GetTaskIdForReports()}";
            gemReason = reason;
        }
        else
        {
            itemReason = task.RequiresOnlyOwnedItems ? "dynamic_item_task" : "item_task";
            reason = $"{itemReason}_{task.TaskNo}";
            gemReason = itemReason;
        }

        (task.ExtraItems ?? []).GrantReward(itemReason);
        Wallet.Add(CollectableType.Coin, task.CoinReward, reason);
        Wallet.Add(CollectableType.Gem, task.GemReward, gemReason);
        LogManager.Log($"Task completed, total XP is {TotalXP + task.XP}");
        bool isLevelCompleted = Wallet.Add(CollectableType.XP, task.XP, reason);
        return isLevelCompleted;
    }

    /// <returns>True if this completed the level.</returns>
    public bool AddXPAndGrantRewards(LevelData levelData, int addedXP)
    {
        CurrentGame.CurrencyCounters?.AddChangeInFlight(CollectableType.XP, addedXP);
        var isLevelCompleted = AddXPAndCompleteLevel(levelData, addedXP);
        if (isLevelCompleted)
            return true;
        var isLastLevelUpUnseen = TempLevelUpPopupInfo.Set;
        if (isLastLevelUpUnseen)
        {
            LevelXP += addedXP;
            TempLevelUpPopupInfo.ExtraXp = LevelXP;
        }
        else
        {
            var currentLevel = levelData.GetCurrentLevelRow(this);
            var grantedRewards = GrantRewardsReachedInLevel(currentLevel, LevelXP + addedXP);
            if (grantedRewards != null)
                EventBusRaiser.RequestRewardsAreaUpdate();
            LevelXP += addedXP;
            EventBus<PlayerDataEvents.LevelXpChanged>.Raise(new() { CurrentLevelRow = currentLevel });
        }
        SavePlayerData();
        return false;
    }

    /// <summary>
    /// Adds XP, and completes the current level if there is enough. At most one level is completed at a time. The next one can be completed
    /// only after the player has seen the last level-up.
    /// </summary>
    /// <returns>True if this completed the level.</returns>
    public bool AddXPAndCompleteLevel(LevelData levelData, int addedXP)
    {
        TotalXP += addedXP;
        var current = levelData.GetCurrentLevelRow(this);
        var isLastLevelUpUnseen = TempLevelUpPopupInfo.Set;
        var completed = !isLastLevelUpUnseen && LevelXP + addedXP >= current.TotalXP;
        if (completed)
            SavePendingLevelUp(current, levelData.GetNextLevelRow(this), addedXP);
        SavePlayerData();
        return completed;
    }

    /// <summary>
    /// Starts the next level after the player has seen the level-up. XP that the player has earned in the meantime counts for the new
    /// level, so its rewards are granted here.
    /// </summary>
    public void CompleteLevelUp()
    {
        Level++;
        if (TempLevelUpPopupInfo is { Set: true, NewLevelData: { } level })
            GrantRewardsReachedInNewLevel(level);
        ClearPendingLevelUp();
    }

    public void ClearPendingLevelUp()
    {
        TempLevelUpReward = TempLevelUpPopupInfo.TempLevelUpReward = null;
        TempLevelUpPopupInfo.Set = TempLevelUpPopupInfo.PrePopup = false;
    }

    /// <summary>
    /// Moves the player to another level when the XP table has changed. Grants the chest of the completed level with the highest amount of
    /// each currency.
    /// </summary>
    public void MoveToLevelOfNewXPTable(int newLevel, int levelXP, int totalXP, LevelUpReward? reward)
    {
        Level = newLevel;
        LevelXP = levelXP;
        TotalXP = totalXP;
        if (reward?.Rewards == null)
            return;

        string trigger = $"level_up_{newLevel - 1}";
        foreach (var item in reward.Rewards)
        {
            LogChange($"item added: {item.ItemSet}_{item.ItemLevel}");
            AddWonItem(item.ItemSet, item.ItemLevel, trigger, item.Amount);
        }
        foreach (var booster in reward.Boosters?.FindAll(booster => booster.Amount > 0) ?? [])
        {
            LogChange($"booster added with ID: {booster.ID} amount: {booster.Amount}");
            ChangeBoosterCount(booster.ID, booster.Amount, trigger);
        }
        AddCurrency(CollectableType.Coin, "coin", reward.MaxCoinCount);
        AddCurrency(CollectableType.Gem, "gem", reward.MaxGemCount);
        AddCurrency(CollectableType.Energy, "energy", reward.MaxEnergyCount);

        void AddCurrency(CollectableType currency, string name, int amount)
        {
            if (amount <= 0)
                return;
            LogChange($"{name} added {amount}");
            Wallet.Add(currency, amount, trigger);
        }

        static void LogChange(string change) => LogManager.Log($"Rollout operation levelup {change}");
    }

    private void GrantRewardsReachedInNewLevel(LevelTableRow newLevel)
    {
        int reachedXP = LevelXP;
        // GrantRegularRewards grants the rewards between LevelXP and the given XP. LevelXP is set to 0, so that it begins at the start of
        // the new level.
        LevelXP = 0;
        GrantRewardsReachedInLevel(newLevel, reachedXP);
        LevelXP = reachedXP;
    }

    private void SavePendingLevelUp(LevelTableRow completedLevel, LevelTableRow nextLevel, int addedXP)
    {
        var grantedRewards = GrantRewardsReachedInLevel(completedLevel, reachedXP: int.MaxValue);
        LevelXP += addedXP - completedLevel.TotalXP;
        UnlockBoostersOfLevel(Level + 1);
        TempLevelUpReward = LevelUpChestPicker.PickChestContents(completedLevel.LevelUpReward, nextLevel, Level);
        TempLevelUpPopupInfo = new PendingLevelUp
        {
            TempLevelUpReward = TempLevelUpReward,
            ExtraXp = LevelXP,
            RegularRewardsGained = grantedRewards,
            NewLevelData = nextLevel,
            Set = true,
            PrePopup = true,
        };
        EventBus<PlayerDataEvents.LevelIncreased>.Raise(
            new()
            {
                NewLevelRow = nextLevel,
                ExtraXp = LevelXP,
                RewardsReachedInLevel = grantedRewards,
                LevelUpReward = TempLevelUpReward,
                NewLevel = Level + 1,
            }
        );
        EventBus<BoardEvents.PlayerLevelIncreased>.Raise(new());
    }
}
