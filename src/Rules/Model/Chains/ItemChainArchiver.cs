namespace RibbonRoom;

/// <summary>Archives versions of item chains. The next versions become active, and the player's archived items get other set IDs.</summary>
public sealed class ItemChainArchiver(ItemChainManager chains)
{
    private PlayerSave PlayerSave => chains.PlayerSave!;

    /// <summary>Archives the versions that end at this player level, and offers a reward for their items.</summary>
    public void ArchiveChainVersionsAtPlayerLevel(int playerLevel)
    {
        var chainVersions = chains.GetChainVersionsArchivedAtPlayerLevel(playerLevel);
        if (chainVersions.Count == 0)
            return;
        var mainVersion = chainVersions.Find(version => chains.GetItemChain(version.ChainIndex)!.ChildChains.Count > 0) ?? chainVersions[0];
        var nextVersions = chainVersions.ConvertAll(version =>
            chains.GetItemChain(version.ChainIndex)!.FindVersionByIndex(version.VersionIndex + 1)!
        );
        ArchiveChainVersionsAndOwnedItems(chainVersions, nextVersions);
        chains.ArchivedItemExchange.OfferReward(mainVersion.VersionId);
    }

    /// <summary>
    /// Archives versions that should have been archived at an earlier player level, if the player still has items of them. This happens
    /// when the config has changed, or a level was passed without a level-up.
    /// </summary>
    public void ArchiveChainVersionsOfPassedPlayerLevels()
    {
        if (chains.PlayerSave is not { } player)
            return;
        chains.ActivateNewestChainVersions(player.User.Level);
        var ownedSetIds = ItemChainManager.GetSetIdsOfOwnedItems(player);
        var overdueVersions = chains
            .GetArchivableChainVersions()
            .FindAll(chainVersion =>
                chainVersion.ArchivedAtPlayerLevel <= player.User.Level && ownedSetIds.Any(chainVersion.ContainsItemSet)
            );
        foreach (int level in overdueVersions.Select(chainVersion => chainVersion.ArchivedAtPlayerLevel).Distinct().Order())
            ArchiveChainVersionsAtPlayerLevel(level);
    }

    /// <summary>Returns false while a task requires items of this version and will not switch to those of the next one.</summary>
    public bool CanArchiveChainVersion(ItemChainVersion chainVersion)
    {
        var tasks = PlayerSave.BoardTask;
        return !tasks.ActiveTasks.Exists(task => KeepsRequiringOldItems(task) && task.RequiresItemOfChainVersion(chainVersion));

        bool KeepsRequiringOldItems(CustomerTask task)
        {
            var isOfEarlierLevel = task.CreatedAtLevel > 0 && task.CreatedAtLevel < PlayerSave.User.Level;
            return task.IsSweeperTask
                || (task.BoardTaskType == BoardTaskType.TimeLimited && tasks.TimeLimitedTaskEntity?.IsExpired() == false)
                || (task.BoardTaskType == BoardTaskType.GemIndex && isOfEarlierLevel);
        }
    }

    public void ArchiveChainVersionsAndOwnedItems(List<ItemChainVersion> previousVersions, List<ItemChainVersion> newVersions)
    {
        var player = PlayerSave;
        player.BoardTask.ActiveTasks.ForEach(KeepShownGoals);
        foreach (var version in newVersions.Where(version => version != null))
            chains.ActivateChainVersionIfNewest(version, player.User.Level);

        var hasArchivedItems = false;
        foreach (var position in player.Positions)
            if (position.Item != null)
                ArchiveSetID(ref position.Item.SetID);
        foreach (var item in player.Inventory.InventoryItems)
            ArchiveSetID(ref item.SetID);
        foreach (var reward in player.User.ActiveRewards)
            ArchiveSetID(ref reward.SetID);

        if (hasArchivedItems)
            EventRaiser.RequestPlayerDataSave();
        EventBus<ItemRewardConversionEvents.UpdateRewardImagesAfterItemChainChange>.Raise(new());
        EventBus<CustomerTaskEvents.UpdateTasksAfterItemChainChange>.Raise(new());
        CurrentGame.RunningFeatures?.NotifyFeatures<IItemChainFollower>(nameof(IItemChainFollower.OnItemChainsChanged), feature =>
            feature.OnItemChainsChanged()
        );

        ItemChainVersion? FindPreviousVersion(int setID) => previousVersions.Find(version => version.ContainsItemSet(setID));

        // Saves the items that the task's card shows now, because the player may already have collected them. Otherwise the task would
        // require the items of the next version. Items of other chains are saved in their current version, because the player can't
        // make older ones any more.
        void KeepShownGoals(CustomerTask task)
        {
            var isOfEarlierLevel = task.CreatedAtLevel >= 1 && task.CreatedAtLevel < player.User.Level;
            var outlivesVersion =
                task.BoardTaskType is BoardTaskType.TimeLimited or BoardTaskType.Sweeper or BoardTaskType.Short
                || (task.BoardTaskType == BoardTaskType.GemIndex && isOfEarlierLevel);
            var canKeepGoals = outlivesVersion || task.IsStaticTask;
            if (task.KeepOldItem || !canKeepGoals)
                return;

            var shownGoals = task.GetSavedGoals().ConvertAll(goal => new TaskGoal(GetShownSetID(goal), goal.ItemLevel, goal.Quantity));
            var requiresPreviousVersion = shownGoals.Exists(goal => FindPreviousVersion(goal.ItemSet) != null);
            if (!task.IsStaticTask && !requiresPreviousVersion)
                return;
            task.Goals = shownGoals;
            task.KeepOldItem = true;
        }

        int GetShownSetID(TaskGoal goal) =>
            FindPreviousVersion(goal.ItemSet) != null ? goal.ItemSet : chains.GetSetIdInCurrentChainVersion(goal.ItemSet);

        void ArchiveSetID(ref int setID)
        {
            var version = FindPreviousVersion(setID);
            if (version == null)
                return;
            setID = ItemChainManager.CalculateSetIdAfterArchiving(setID, version);
            hasArchivedItems = true;
        }
    }
}
