namespace RibbonRoom;

// Repairs data from saves of older versions while the board loads.
public partial class BoardController
{
    private const string SaveRepairWarningPrefix = "WARNING IMPORTANT: Workaround worked. Check data!!! ";
    private const string MissingEventPointsWarning = "WARNING: Feature info is updated on backup system";

    /// <summary>
    /// Returns the replacement for an item that no longer exists: the last item of its set, or a gem if the set no longer exists. Items of
    /// past daily challenges are not replaced.
    /// </summary>
    private BoardItemData? FindReplacementForUnknownItem(int itemSetId)
    {
        var itemSet = BoardData.GetItemSet(itemSetId);
        if (itemSet is { Items.Count: > 0 })
            return itemSet.Items[^1];
        return User.IsDailyChallengeItem(itemSetId) ? null : FindItemData((int)CollectableType.Gem, 1);
    }

    private ItemEntity? ReplaceUnknownItem(BoardPositionEntity saved)
    {
        var replacement = FindReplacementForUnknownItem(saved.Item!.SetID);
        if (replacement == null)
            return null;
        saved.Item = ItemEntityFactory.CreateReplacementItem(saved.Item, replacement.ToItemInfo().ToSavedItem());
        saved.Cell.LockedItemSetID = replacement.SetID;
        saved.Cell.LockedItemLevel = replacement.Level;
        return saved.Item;
    }

    /// <summary>Moves items that lie outside the board to the rewards area. This happens if an update has made the board smaller.</summary>
    private void MoveOutOfBoundsItemsToRewardsArea()
    {
        var cellCount = BoardData.ColumnCount * BoardData.RowCount;
        if (SavedPositions.Count <= cellCount)
            return;
        foreach (var position in SavedPositions.Skip(cellCount))
        {
            var item = position?.Item;
            if (item != null && !item.IsInBubbleOrBox() && !item.RepresentsNoItem())
                GetRewardsAreaItems().Add(new(item.SetID, item.Level));
        }
        SavedPositions.RemoveRange(cellCount, SavedPositions.Count - cellCount);
        SavePlayerData();
    }

    private void ReplaceUnknownRewardsAreaItems()
    {
        var unknown = GetRewardsAreaItems().FindAll(reward => FindItemData(reward.SetID, reward.Level) == null);
        foreach (var reward in unknown)
        {
            if (FindReplacementForUnknownItem(reward.SetID) is { } data)
            {
                reward.SetID = data.SetID;
                reward.Level = data.Level;
            }
            else
                GetRewardsAreaItems().Remove(reward);
        }
        if (unknown.Count > 0)
            SavePlayerData();
    }

    private void RepairInventory()
    {
        var inventory = GetInventoryEntity();
        var unknownItems = inventory.InventoryItems.FindAll(item => FindItemData(item.SetID, item.Level) == null);
        foreach (var item in unknownItems)
        {
            var replacement = FindReplacementForUnknownItem(item.SetID);
            if (replacement == null)
            {
                var deletedSetId = item.SetID;
                inventory.RemoveItemsOfSet(deletedSetId);
                continue;
            }
            item.SetID = replacement.SetID;
            item.Level = replacement.Level;
            item.CurrentTaskIndex = 0;
            item.BoardIndex = Coordinate.zero;
            item.IsJelly = false;
            item.IsBoxed = false;
        }
    }

    private void CreateMissingSaveParts()
    {
        var meta = PlayerSave.Meta;
        if (meta.ShopEntity == null)
            meta.ShopEntity = new ShopEntity(User.Level);
        else
            meta.ShopEntity.CreateMissingSaveParts();
        User.SeasonPassEntity ??= new SeasonPassEntity();
        User.DailyReward ??= new UserEntity.DailyRewardEntity(true);
        User.NewItemBoxEntity ??= new DiscoveryBoxEntity();
        User.PiggyBankEntity ??= new PiggyBankEntity();
        User.RewardedAdEntity ??= new UserEntity.WatchedAdCountsEntity();
        User.AvatarEntity ??= new AvatarEntity(meta.MetaLevel);
        User.UnlimitedEnergyEntity ??= new UnlimitedEnergyEntity();
        PlayerSave.BoardEventEntities ??= [];
        PlayerSave.Inventory.InventoryItems ??= [];
        PlayerSave.Inventory.ArchiveTaskItems ??= [];
        PlayerSave.Inventory.SpawnerItems ??= [];
        PlayerSave.BoardTask.TimeLimitedTaskEntity ??= new TimeLimitedTaskEntity
        {
            TimeLimitedTaskId = new TimeLimitedTaskId
            {
                maxLevel = -1,
                bucket = -1,
                index = -1,
            },
        };
        AddMissingItemOriginHistories();
        ConfigClient.CopyInstallDataToSave(PlayerSave);
    }

    /// <summary>Adds the history of items that older versions saved without it.</summary>
    private void AddMissingItemOriginHistories()
    {
        foreach (var reward in GetRewardsAreaItems())
            reward.AddOriginHistoryIfMissing();
        foreach (var item in SavedPositions.Select(position => position?.Item).Concat(GetInventoryEntity().InventoryItems))
            item?.AddOriginHistoryIfMissing();
    }

    /// <summary>
    /// Adds missing data to a pending level-up. Otherwise, its popup would never open, and no further level-up could follow.
    /// </summary>
    private void AddMissingDataToPendingLevelUp()
    {
        ref var pendingLevelUp = ref User.TempLevelUpPopupInfo;
        var isComplete = pendingLevelUp.TempLevelUpReward != null && pendingLevelUp.NewLevelData != null;
        if (!pendingLevelUp.Set || isComplete)
            return;
        LogManager.LogWarning(SaveRepairWarningPrefix + "the level-up that waits was incomplete");
        var reward = pendingLevelUp.TempLevelUpReward ?? User.TempLevelUpReward ?? new LevelUpReward();
        pendingLevelUp.TempLevelUpReward = reward;
        pendingLevelUp.NewLevelData ??= LevelTable.GetNextLevelRow(User);
        pendingLevelUp.RequestPopup();
        User.TempLevelUpReward ??= reward;
        SavePlayerData();
    }

    private void MigrateDailyRewardProgress()
    {
        if (User.DailyReward is not { UpdatedForBalanceChanges: false } daily)
            return;
        daily.UpdatedForBalanceChanges = true;
        daily.VolatileProgress = daily.TotalProgress % 7;
        SavePlayerData();
    }

    /// <summary>
    /// Completes all makeover tasks of a character whose last task is done, because a new task table can contain additional tasks.
    /// </summary>
    private void CompleteMakeoverTasksOfFinishedCharacter()
    {
        var meta = PlayerSave.Meta;
        var level = meta.MetaLevel;
        var tasks = BoardData.MakeoverData.GetTasksOfCharacter(level);
        var lastTask = tasks.MaxBy(task => task.TaskNo);
        if (lastTask == null)
            return;
        var missingTasks = tasks.Where(task => meta.FindCompletedTaskByNumber(level, task.TaskNo) == null).ToList();
        var isMarkedAsFinished = meta.WaitingNewCharacter;
        if (!isMarkedAsFinished)
        {
            var isLastTaskCompleted = meta.GetHighestCompletedMakeoverTaskNumber() >= lastTask.TaskNo;
            if (!isLastTaskCompleted)
                return;
            FinishMakeoverAndGrantRewards(lastTask);
        }
        else if (missingTasks.Count == 0)
            return;
        foreach (var task in missingTasks)
        {
            LogManager.LogWarning($"{SaveRepairWarningPrefix}CompletedTask added: Level : {level}, Task No: {task.TaskNo}");
            meta.AddCompletedTaskWithFirstOption(task);
        }
        SavePlayerData();
    }

    private void FinishMakeoverAndGrantRewards(MakeoverTask lastTask)
    {
        LogManager.LogWarning(SaveRepairWarningPrefix + "BoardEntity.Meta.WaitingNewCharacter set to true");
        MakeoverRewardHandler.GrantRewardsOfUnreachableTasks(lastTask).ShowWhenPlayerIsIdle(new()).FireAndForget();
        PlayerSave.Meta.WaitingNewCharacter = true;
    }

    private void AddMissingEventPointsToTasks() =>
        Features.NotifyFeatures<IEventWithTaskPoints>(nameof(AddMissingEventPointsToTasks), feature =>
        {
            foreach (var task in SavedTasks.ActiveTasks)
            {
                if (!feature.CanAddPointsToTask(task) || task.HasEventPoints(feature.ID))
                    continue;
                feature.AddPointsToTask(task);
                EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
                LogManager.LogWarning(MissingEventPointsWarning);
            }
        });
}
