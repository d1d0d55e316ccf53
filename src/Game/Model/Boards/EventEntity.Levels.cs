namespace RibbonRoom;

// Tasks fill the event's levels. The step itself moves on only when the level's chest has been seen.
public partial class EventEntity
{
    public void Initialize(BoardTaskData boardTaskData, BoardData boardData, LevelData levelData)
    {
        ApplySavedLevelRewards(levelData);
        BoardTask.Initialize(boardTaskData, levelData, boardData, CurrentGame.Player!, this);
    }

    /// <summary>Pays a task. True when that completes the level.</summary>
    public bool GrantTaskRewards(BoardData boardData, BoardTaskItem completedTask, LevelData levelData)
    {
        ApplySavedLevelRewards(levelData);
        var level = levelData.GetCurrentLevelData(this);
        var nextLevel = levelData.GetNextLevelData(this);
        (completedTask.ExtraItems ?? []).GrantReward("board_event_task");
        var itemReward = completedTask.ItemRewards?.FirstOrDefault();
        if (itemReward != null)
            GrantRewardItem(boardData, itemReward, $"item_task_{completedTask.TaskNo}");
        if (TempLevelUpGameplayPopupInfo.Set || IsAllLevelsCompleted)
        {
            // The chest of this level is about to open: what comes now counts for the next one.
            Progress += completedTask.XP;
            TempLevelUpGameplayPopupInfo.ExtraXp = Progress;
            EventBusRaiser.RaiseUpdateRewardsArea();
            SaveBoard();
            return false;
        }
        var regularRewards = GrantRegularRewards(boardData, level, Progress, Progress + completedTask.XP);

        Progress += completedTask.XP;
        var completesLevel = Progress >= level.TotalXP;
        if (completesLevel)
        {
            Progress -= level.TotalXP;
            EventBus<EntityUpdateEvents.LevelIncreased>.Raise(
                new(this, nextLevel, Progress, regularRewards, level.LevelUpReward, Step + 1, itemReward)
            );
            EventBus<BoardEvents.PlayerLevelIncreased>.Raise(new());
        }
        else
            EventBus<EntityUpdateEvents.LevelXpChanged>.Raise(new(this, level, itemReward));
        SaveBoard();
        return completesLevel;
    }

    /// <summary>
    /// From here on her levels are as many as today, the present one takes and all of them pay what they do today, whatever the configuration
    /// says later.
    /// </summary>
    public void ApplySavedLevelRewards(LevelData levels)
    {
        var rows = levels.LevelItems;
        if (Chests is not { Count: > 0 })
            Chests = rows.ConvertAll(level => level.LevelUpReward);
        // One that has gone is like the last.
        while (rows.Count < Chests.Count)
            rows.Add(rows[^1].ShallowCopy());
        rows.RemoveRange(Chests.Count, rows.Count - Chests.Count);
        foreach (var (level, chest) in rows.Zip(Chests))
            level.LevelUpReward = chest;

        var present = levels.GetCurrentLevelData(this);
        if (BegunStep != Step)
        {
            BegunStep = Step;
            BegunStepXP = present.TotalXP;
        }
        present.TotalXP = BegunStepXP;
    }

    /// <summary>
    /// The completed level's chest is the player's, whether she opens it, comes back to it, or the event ends over it. Its currencies were
    /// paid with the level. Points brought along pay the rewards of the next level that they have passed already.
    /// </summary>
    /// <param name="board">None when the event has ended.</param>
    public void ClaimLevelChest(BoardData? board, LevelUpReward? reward, string boosterReason)
    {
        if (!IsAllLevelsCompleted)
            Step++;
        if (TempLevelUpGameplayPopupInfo is { Set: true, NewLevelData: { } newLevel })
            GrantRegularRewards(board, newLevel, previousXP: 0, newXP: Progress);
        // Reports know the last level by its number.
        string itemTrigger = ReportEvents.ReasonPrefix.LevelUp.Value + (IsAllLevelsCompleted ? $"_{Step}" : "");
        foreach (var item in reward?.Rewards ?? [])
            GrantRewardItem(board, item, itemTrigger);
        BaseXPController.GrantBoostersAndUnlimitedEnergy(reward, boosterReason);
        ClearPendingLevelUp();
        SaveBoard();
    }

    /// <summary>One that was still open when the game closed, or as the event ended.</summary>
    public void ClaimPendingLevelChest(BoardData? board)
    {
        if (TempLevelUpGameplayPopupInfo is { Set: true, TempLevelUpReward: var reward })
            ClaimLevelChest(board, reward, ReportEvents.ReasonPrefix.LevelUp.Value);
    }

    public void CompleteAllLevels()
    {
        IsEventFinished = true;
        IsFinishPopupShown = false;
        IsAllLevelsCompleted = true;
        SaveBoard();
    }

    public void ClearPendingLevelUp()
    {
        TempLevelUpGameplayReward = TempLevelUpGameplayPopupInfo.TempLevelUpReward = null;
        TempLevelUpGameplayPopupInfo.Set = TempLevelUpGameplayPopupInfo.PrePopup = false;
    }

    /// <summary>Won items wait in front of won spawners. An item that the event's board does not know goes to the main board.</summary>
    public void AddWonItem(BoardData boardData, int setID, int level, string reason, int amount = 1)
    {
        var data = boardData.GetExactItemData(setID, level, skipWarning: true);
        for (var i = 0; i < Math.Max(1, amount); i++)
        {
            if (data == null)
            {
                CurrentGame.Player?.User.AddWonItem(setID, level, reason);
                continue;
            }
            var history = RewardHistoryRecord.CreateForOneItem(new(setID, level), reason);
            InsertBeforeWonSpawners(boardData, new(setID, level, history));
            if (reason != "")
                EventBus<ReportEvents.RewardAdded>.Raise(new(CurrentGame.Player!, data, $"{reason}_{boardData.Label}"));
        }
    }

    private void InsertBeforeWonSpawners(BoardData boardData, RewardEntity wonItem)
    {
        var firstSpawnerIndex = ActiveRewards.FindIndex(won =>
            boardData.GetExactItemData(won.SetID, won.Level, skipWarning: true)?.CanSpawn() == true
        );
        ActiveRewards.Insert(firstSpawnerIndex < 0 ? ActiveRewards.Count : firstSpawnerIndex, wonItem);
    }

    /// <summary>Pays what new points pass on the way to the next level.</summary>
    private List<RegularReward>? GrantRegularRewards(BoardData? boardData, LevelItem level, int previousXP, int newXP)
    {
        var earned = level.RegularRewards.FindAll(reward => reward.RequiredXP > previousXP && reward.RequiredXP <= newXP);
        earned.ForEach(reward => GrantRewardItem(boardData, reward, ""));
        return earned is [] ? null : earned;
    }

    /// <summary>After the event the main board takes what it knows. The rest waits here, should a wrong clock have ended the turn.</summary>
    private void GrantRewardItem(BoardData? boardData, RegularReward reward, string reason)
    {
        if (boardData != null)
        {
            AddWonItem(boardData, reward.ItemSet, reward.ItemLevel, reason, reward.Amount);
            return;
        }

        var amount = Math.Max(1, reward.Amount);
        var isOnMainBoard = CurrentGame.MainBoardData.GetBoardItemData(reward.ItemSet, reward.ItemLevel, skipWarning: true) != null;
        if (isOnMainBoard)
        {
            CurrentGame.Player?.User.AddWonItem(reward.ItemSet, reward.ItemLevel, reason, amount);
            return;
        }
        for (var i = 0; i < amount; i++)
        {
            var history = RewardHistoryRecord.CreateForOneItem(new(reward.ItemSet, reward.ItemLevel), reason);
            ActiveRewards.Add(new(reward.ItemSet, reward.ItemLevel, history));
        }
    }
}
