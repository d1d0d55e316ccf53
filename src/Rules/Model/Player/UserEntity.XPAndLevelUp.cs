/*
 * Grants task rewards and XP, and takes the player through a level-up in two stages. When LevelXP
 * reaches the requirement, CompleteLevel grants the remaining rewards, carries the surplus over
 * and stores the chest in TempLevelUpPopupInfo, but leaves Level as it is. While that record's Set
 * flag is true, no further level completes and new XP collects in LevelXP.
 * AdvanceToNextLevelAndClearPendingLevelUp then raises Level, grants what the collected XP has
 * already reached and clears the flag. SetLevelAfterXPTableChange bypasses both stages and
 * overwrites the level and XP directly.
 */
namespace RibbonRoom;

public partial class UserEntity
{
    /// <summary>Grants the rewards of a completed task.</summary>
    /// <returns>True if this completed the level.</returns>
    public bool GrantTaskRewards(CustomerTask task)
    {
        var (itemReason, gemReason, coinAndXPReason) = GetRewardReasonsForAnalytics(task);
        (task.ExtraItems ?? []).GrantReward(itemReason);
        Wallet.Add(CollectableType.Coin, task.CoinReward, coinAndXPReason);
        Wallet.Add(CollectableType.Gem, task.GemReward, gemReason);
        LogManager.Log($"Task completed, total XP is {TotalXP + task.XP}");
        bool isLevelCompleted = Wallet.Add(CollectableType.XP, task.XP, coinAndXPReason);
        return isLevelCompleted;
    }

    /// <summary>
    /// Items and gems of an ordinary task share a plain reason, while coins and XP also carry the
    /// task number, such as "item_task_12". For a time-limited task, the ID goes to gems, coins and
    /// XP, but not to items.
    /// </summary>
    private static (string Items, string Gems, string CoinsAndXP) GetRewardReasonsForAnalytics(CustomerTask task)
    {
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
        {
            string timedTaskReason = $"time_limited_task_{CurrentGame.Player?.BoardTask.TimeLimitedTaskEntity?.GetTaskIdForAnalytics()}";
            return ("time_limited_task", timedTaskReason, timedTaskReason);
        }
        string taskType = task.RequiresOnlyOwnedItems ? "dynamic_item_task" : "item_task";
        return (taskType, taskType, $"{taskType}_{task.TaskNo}");
    }

    /// <returns>True if this completed the level.</returns>
    public bool AddXPAndGrantRewards(LevelData levelData, int addedXP)
    {
        CurrentGame.CurrencyCounters?.AddInFlightChange(CollectableType.XP, addedXP);
        var isLevelCompleted = AddToTotalXPAndTryCompleteLevel(levelData, addedXP);
        // CompleteLevel has already put the surplus into LevelXP, so going on would count the XP
        // twice.
        if (isLevelCompleted)
            return true;
        // Level still has its old value while a level-up is pending, so this XP must not earn
        // rewards from the current row. AdvanceToNextLevelAndClearPendingLevelUp grants them
        // later.
        var isLastLevelUpUnseen = TempLevelUpPopupInfo.Set;
        if (isLastLevelUpUnseen)
            AddXPToPendingLevelUp(addedXP);
        else
            AddXPWithinLevel(levelData.GetCurrentLevelRow(this), addedXP);
        SavePlayerData();
        return false;
    }

    private void AddXPToPendingLevelUp(int addedXP)
    {
        LevelXP += addedXP;
        TempLevelUpPopupInfo.ExtraXp = LevelXP;
    }

    private void AddXPWithinLevel(LevelTableRow currentLevel, int addedXP)
    {
        // Rewards come before the LevelXP increase, because a newly built gift list keeps only
        // gifts above LevelXP. With LevelXP 40, 20 added XP and a gift at 50, the gift is listed
        // (50 > 40) and granted (50 <= 60). With LevelXP already at 60, it would be missing from
        // the list.
        var grantedRewards = GrantLevelRewardsUpToXP(currentLevel, reachedXP: LevelXP + addedXP);
        if (grantedRewards != null)
            EventRaiser.RequestRewardsAreaUpdate();
        LevelXP += addedXP;
        EventBus<PlayerDataEvents.XpAddedWithinLevel>.Raise(new() { CurrentLevelRow = currentLevel });
    }

    /// <summary>
    /// Adds XP to the player's total. If the XP is sufficient and the player has seen the last level-up, also completes the current level.
    /// Otherwise, LevelXP does not change.
    /// </summary>
    /// <returns>True if this completed the level.</returns>
    public bool AddToTotalXPAndTryCompleteLevel(LevelData levelData, int addedXP)
    {
        TotalXP += addedXP;
        var current = levelData.GetCurrentLevelRow(this);
        var isLastLevelUpUnseen = TempLevelUpPopupInfo.Set;
        // The row's TotalXP is the requirement of this one level, so it is compared with LevelXP
        // and not with the player's TotalXP. At most one level completes per call, even if the
        // surplus would suffice for another.
        var canCompleteLevel = !isLastLevelUpUnseen && LevelXP + addedXP >= current.TotalXP;
        if (canCompleteLevel)
            CompleteLevel(current, levelData.GetNextLevelRow(this), addedXP);
        SavePlayerData();
        return canCompleteLevel;
    }

    /// <summary>Starts the next level after the player has seen the level-up. XP earned in the meantime counts for the new level.</summary>
    public void AdvanceToNextLevelAndClearPendingLevelUp()
    {
        // Level must rise first: the gift list is rebuilt only when its saved level differs from
        // Level. Clearing comes last because it resets the Set flag that is tested here.
        Level++;
        if (TempLevelUpPopupInfo is { Set: true, NewLevelData: { } level })
            GrantRewardsReachedInNewLevel(level);
        ClearPendingLevelUp();
    }

    public void ClearPendingLevelUp()
    {
        // The chest is referenced from two fields, so both are emptied. ExtraXp and NewLevelData
        // keep their old values, and only Set tells whether they count.
        TempLevelUpReward = TempLevelUpPopupInfo.TempLevelUpReward = null;
        TempLevelUpPopupInfo.Set = TempLevelUpPopupInfo.PrePopup = false;
    }

    /// <summary>
    /// Moves the player to another level when the XP table has changed. Also grants the contents of the given chest, with the maximum
    /// amounts of coins and gems.
    /// </summary>
    public void SetLevelAfterXPTableChange(int newLevel, int levelXP, int totalXP, LevelUpReward? reward)
    {
        Level = newLevel;
        LevelXP = levelXP;
        TotalXP = totalXP;
        // The reason names the level that was left: moving to level 5 gives "level_up_4".
        if (reward?.Rewards != null)
            GrantRewardOfSkippedLevelUp(reward, reason: $"level_up_{newLevel - 1}");
    }

    private void GrantRewardOfSkippedLevelUp(LevelUpReward reward, string reason)
    {
        foreach (var item in reward.Rewards)
        {
            LogChange($"item added: {item.ItemSet}_{item.ItemLevel}");
            AddWonItem(item.ItemSet, item.ItemLevel, reason, item.Amount);
        }
        // Boosters may be null, and entries without a positive amount are dropped, since
        // ChangeBoosterCount would subtract a negative one.
        foreach (var booster in reward.Boosters?.FindAll(booster => booster.Amount > 0) ?? [])
        {
            LogChange($"booster added with ID: {booster.ID} amount: {booster.Amount}");
            ChangeBoosterCount(booster.ID, booster.Amount, reason);
        }
        AddCurrency(CollectableType.Coin, "coin", reward.MaxCoinCount);
        AddCurrency(CollectableType.Gem, "gem", reward.MaxGemCount);
        AddCurrency(CollectableType.Energy, "energy", reward.MaxEnergyCount);

        void AddCurrency(CollectableType currency, string name, int amount)
        {
            if (amount <= 0)
                return;
            LogChange($"{name} added {amount}");
            Wallet.Add(currency, amount, reason);
        }

        static void LogChange(string change) => LogManager.Log($"Rollout operation levelup {change}");
    }

    /// <summary>
    /// With 30 XP carried over, gifts at 10 and 30 are granted and one at 50 stays in ComingGifts.
    /// LevelXP gets its value back afterwards.
    /// </summary>
    private void GrantRewardsReachedInNewLevel(LevelTableRow newLevel)
    {
        int reachedXP = LevelXP;
        // LevelXP is set to 0 first, so that no reward of the new level is left out.
        LevelXP = 0;
        GrantLevelRewardsUpToXP(newLevel, reachedXP);
        LevelXP = reachedXP;
    }

    private void CompleteLevel(LevelTableRow completedLevel, LevelTableRow nextLevel, int addedXP)
    {
        // The maximum value makes every gift still left in this level count as reached. This must
        // happen before LevelXP drops to the surplus.
        var grantedRewards = GrantLevelRewardsUpToXP(completedLevel, reachedXP: int.MaxValue);
        // With LevelXP 90, 15 added XP and a requirement of 100, 5 XP remain for the next level.
        LevelXP += addedXP - completedLevel.TotalXP;
        // Level rises only when the pending level-up is closed, so the new level is passed as
        // Level + 1.
        UnlockBoostersOfLevel(Level + 1);
        TempLevelUpReward = LevelUpChestRewardPicker.PickChestContents(completedLevel.LevelUpReward, nextLevel, Level);
        TempLevelUpPopupInfo = new PendingLevelUp
        {
            TempLevelUpReward = TempLevelUpReward,
            ExtraXp = LevelXP,
            RegularRewardsGained = grantedRewards,
            NewLevelData = nextLevel,
            Set = true,
            PrePopup = true,
        };
        // Set is already true here, so any XP added from now on is held for the next level instead
        // of completing another one.
        LevelUpRewardGranter.GrantCurrencies(TempLevelUpReward, completedPlayerLevel: Level);
        RaiseLevelIncreasedEvent(nextLevel, TempLevelUpPopupInfo);
    }

    private void RaiseLevelIncreasedEvent(LevelTableRow nextLevel, PendingLevelUp levelUp)
    {
        // Listeners get the level that the player is about to enter, although Level still holds
        // the completed one.
        var levelAfterPopup = Level + 1;
        EventBus<PlayerDataEvents.PlayerOrEventLevelIncreased>.Raise(
            new()
            {
                NewLevelRow = nextLevel,
                XpInNewLevel = levelUp.ExtraXp,
                GrantedItemRewards = levelUp.RegularRewardsGained,
                LevelUpReward = levelUp.TempLevelUpReward,
                NewLevel = levelAfterPopup,
            }
        );
        EventBus<BoardEvents.LevelUpPopupOpening>.Raise(new());
    }
}
