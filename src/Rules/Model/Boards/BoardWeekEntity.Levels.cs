namespace RibbonRoom;

// The levels of a board week. Step, the number of the current level, increases only after the player has seen the chest of the completed
// level.
public partial class BoardWeekEntity
{
    /// <summary>Grants the rewards of a task. Returns true if the task completed the level.</summary>
    public bool GrantTaskRewardsAndCheckLevelUp(BoardData boardData, CustomerTask completedTask, LevelData levelData)
    {
        ApplySavedRewardsToLevels(levelData);
        var level = levelData.GetCurrentLevelRow(this);
        var nextLevel = levelData.GetNextLevelRow(this);
        (completedTask.ExtraItems ?? []).GrantReward("board_event_task");
        var itemReward = completedTask.ItemRewards?.FirstOrDefault();
        if (itemReward != null)
            GrantRewardItem(boardData, itemReward, $"item_task_{completedTask.TaskNo}");
        if (IsCurrentLevelCompleted())
        {
            // If the level is completed and its chest has yet to be opened, these points count for the next level.
            AddPointsForNextLevel(completedTask.XP);
            return false;
        }
        var isFinalLevel = Step >= levelData.LevelItems.Count;
        return AddPointsAndCheckLevelUp(boardData, level, nextLevel, completedTask.XP, itemReward, isFinalLevel);
    }

    private bool AddPointsAndCheckLevelUp(
        BoardData boardData,
        LevelTableRow level,
        LevelTableRow nextLevel,
        int points,
        LevelUpItemReward? itemReward,
        bool isFinalLevel
    )
    {
        var regularRewards = GrantRewardsReachedInLevel(boardData, level, previousXP: Progress, newXP: Progress + points);
        Progress += points;
        var completesLevel = Progress >= level.TotalXP;
        if (completesLevel)
        {
            Progress -= level.TotalXP;
            var stepAfterChestIsClaimed = Step + 1;
            if (isFinalLevel)
                CompleteFinalLevel(level.LevelUpReward);
            else
                SavePendingLevelUp(level.LevelUpReward, regularRewards, nextLevel);
            LevelUpRewardGranter.GrantCurrencies(level.LevelUpReward, this);
            EventBus<PlayerDataEvents.PlayerOrEventLevelIncreased>.Raise(
                new(this, nextLevel, Progress, regularRewards, level.LevelUpReward, stepAfterChestIsClaimed, itemReward)
            );
            EventBus<BoardEvents.LevelUpPopupOpening>.Raise(new());
        }
        else
            EventBus<PlayerDataEvents.XpAddedWithinLevel>.Raise(new(this, level, itemReward));
        SavePlayerData();
        return completesLevel;
    }

    // The chest of the final level is claimed at once, because the event's board closes after it.
    private void CompleteFinalLevel(LevelUpReward chest)
    {
        CompleteAllLevels();
        ClaimLevelChest(board: null, chest, AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text);
    }

    private void SavePendingLevelUp(LevelUpReward chest, List<LevelUpItemReward>? regularRewards, LevelTableRow nextLevel)
    {
        TempLevelUpGameplayReward = chest;
        TempLevelUpGameplayPopupInfo = new()
        {
            TempLevelUpReward = chest,
            ExtraXp = Progress,
            RegularRewardsGained = regularRewards,
            NewLevelData = nextLevel,
            Set = true,
        };
    }

    private void AddPointsForNextLevel(int points)
    {
        Progress += points;
        TempLevelUpGameplayPopupInfo.ExtraXp = Progress;
        EventRaiser.RequestRewardsAreaUpdate();
        SavePlayerData();
    }

    /// <summary>
    /// Saves the rewards of all levels and the points that the current level needs, and copies them into the given table. They stay the
    /// same if the config changes during the event.
    /// </summary>
    public void ApplySavedRewardsToLevels(LevelData levels)
    {
        ApplySavedChestsToLevels(levels.LevelItems);
        ApplySavedRequiredPointsToLevel(levels.GetCurrentLevelRow(this));
    }

    private void ApplySavedChestsToLevels(List<LevelTableRow> levelRows)
    {
        if (Chests is not { Count: > 0 })
            Chests = levelRows.ConvertAll(level => level.LevelUpReward);
        ResizeLevelTable(levelRows, Chests.Count);
        foreach (var (level, chest) in levelRows.Zip(Chests))
            level.LevelUpReward = chest;
    }

    private void ApplySavedRequiredPointsToLevel(LevelTableRow currentLevel)
    {
        if (BegunStep != Step)
        {
            BegunStep = Step;
            BegunStepXP = currentLevel.TotalXP;
        }
        currentLevel.TotalXP = BegunStepXP;
    }

    /// <summary>Removes levels from the end of the table, or repeats its last one, to get the given number.</summary>
    private static void ResizeLevelTable(List<LevelTableRow> levelRows, int newCount)
    {
        while (levelRows.Count < newCount)
            levelRows.Add(levelRows[^1].ShallowCopy());
        levelRows.RemoveRange(newCount, levelRows.Count - newCount);
    }

    /// <summary>
    /// Grants the items and boosters in the chest of a completed level, also if the event ends before the player opens it. The chest's
    /// currencies were already granted when the level was completed. Points that the player has earned since then count for the next level,
    /// whose rewards are granted as well.
    /// </summary>
    /// <param name="board">Null if the event has ended.</param>
    public void ClaimLevelChest(BoardData? board, LevelUpReward? chest, string boosterReason) =>
        SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
        {
            runStep(() => AdvanceToNextLevel(board));
            string itemTrigger = AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text + (IsAllLevelsCompleted ? $"_{Step}" : "");
            foreach (var item in chest?.Rewards ?? [])
                runStep(() => GrantRewardItem(board, item, itemTrigger));
            runStep(() => LevelUpRewardGranter.GrantBoostersAndUnlimitedEnergy(chest, boosterReason));
            ClearPendingLevelUp();
            runStep(SavePlayerData);
        });

    private void AdvanceToNextLevel(BoardData? board)
    {
        if (!IsAllLevelsCompleted)
            Step++;
        if (FindPendingChest()?.NewLevelRow is { } newLevel)
            GrantRewardsReachedInLevel(board, newLevel, previousXP: 0, newXP: Progress);
    }

    /// <summary>
    /// Grants the chest of a completed level if the player had not opened it when the game was closed or the event ended.
    /// </summary>
    public void ClaimPendingLevelChest(BoardData? board)
    {
        if (TempLevelUpGameplayPopupInfo.Set)
            ClaimLevelChest(board, FindPendingChest()?.ChestContents, AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text);
    }

    public void CompleteAllLevels()
    {
        IsEventFinished = true;
        IsFinishPopupShown = false;
        IsAllLevelsCompleted = true;
        SavePlayerData();
    }

    private void ClearPendingLevelUp()
    {
        TempLevelUpGameplayReward = TempLevelUpGameplayPopupInfo.TempLevelUpReward = null;
        TempLevelUpGameplayPopupInfo.Set = TempLevelUpGameplayPopupInfo.PrePopup = false;
    }

    /// <summary>
    /// Adds won items to the list, in front of the won spawners. Items that don't exist on the event's board go to the main board.
    /// </summary>
    public void AddWonItem(BoardData boardData, int itemSetId, int level, string reason, int itemCount = 1)
    {
        var data = boardData.GetItemData(itemSetId, level, skipWarning: true);
        for (var i = 0; i < Math.Max(1, itemCount); i++)
        {
            if (data == null)
                CurrentGame.Player?.User.AddWonItem(itemSetId, level, reason);
            else
                AddAndReportWonItem(boardData, data, new(itemSetId, level), reason);
        }
    }

    private void AddAndReportWonItem(BoardData boardData, BoardItemData data, ItemInfo item, string reason)
    {
        var history = ItemOriginRecord.CreateForOneItem(item, reason);
        InsertWonItemBeforeSpawners(boardData, new(item.SetID, item.Level, history));
        if (reason != "")
            EventBus<AnalyticsEvents.RewardAddedToRewardsArea>.Raise(new(CurrentGame.Player!, data, $"{reason}_{boardData.Label}"));
    }

    private void InsertWonItemBeforeSpawners(BoardData boardData, WonItemEntity wonItem)
    {
        var firstSpawnerIndex = ActiveRewards.FindIndex(won =>
            boardData.GetItemData(won.SetID, won.Level, skipWarning: true)?.CanSpawnItems() == true
        );
        ActiveRewards.Insert(firstSpawnerIndex < 0 ? ActiveRewards.Count : firstSpawnerIndex, wonItem);
    }

    /// <summary>Grants the rewards between <paramref name="previousXP"/> and <paramref name="newXP"/> points of the level.</summary>
    private List<LevelUpItemReward>? GrantRewardsReachedInLevel(BoardData? boardData, LevelTableRow level, int previousXP, int newXP)
    {
        var earned = level.RegularRewards.FindAll(reward => reward.RequiredXP > previousXP && reward.RequiredXP <= newXP);
        earned.ForEach(reward => GrantRewardItem(boardData, reward, ""));
        return earned is [] ? null : earned;
    }

    /// <param name="boardData">Null if the event has ended.</param>
    private void GrantRewardItem(BoardData? boardData, LevelUpItemReward reward, string reason)
    {
        if (boardData == null)
            GrantRewardItemAfterEvent(reward, reason);
        else
            AddWonItem(boardData, reward.ItemSet, reward.ItemLevel, reason, reward.Amount);
    }

    /// <summary>
    /// Adds a reward to the won items of the main board if the item exists there. Other items are kept with the event's won items, in case
    /// the event has ended too early due to a wrong clock and continues.
    /// </summary>
    private void GrantRewardItemAfterEvent(LevelUpItemReward reward, string reason)
    {
        var amount = Math.Max(1, reward.Amount);
        var isOnMainBoard =
            CurrentGame.MainBoardData.GetItemInCurrentChainVersion(reward.ItemSet, reward.ItemLevel, skipWarning: true) != null;
        if (isOnMainBoard)
            CurrentGame.Player?.User.AddWonItem(reward.ItemSet, reward.ItemLevel, reason, amount);
        else
            KeepWonItemsInCaseEventContinues(new(reward.ItemSet, reward.ItemLevel), amount, reason);
    }

    private void KeepWonItemsInCaseEventContinues(ItemInfo item, int amount, string reason)
    {
        for (var i = 0; i < amount; i++)
            ActiveRewards.Add(new(item.SetID, item.Level, ItemOriginRecord.CreateForOneItem(item, reason)));
    }
}
