namespace RibbonRoom;

public partial class ItemChainManager
{
    private readonly Dictionary<ItemChainVersionId, RewardEntry> _rewardsForArchivedItemsByChainVersion = [];

    public List<ItemChainVersion> GetChainVersionsArchivedAtPlayerLevel(int playerLevel) =>
        _chainVersions.FindAll(version => version.ArchivedAtPlayerLevel == playerLevel);

    public List<ItemChainVersion> GetArchivableChainVersions() => _chainVersions.FindAll(version => version.ArchivedAtPlayerLevel > 0);

    public List<ItemChainVersion> GetChainVersionsAllowedOnSpawnerShelf() =>
        IsSpawnerShelfEnabled()
            ?
            [
                .. _chainVersions
                    .Where(version => version.ArchivedAtPlayerLevel != 0 && !version.IsExcludedFromSpawnerShelf)
                    .OrderBy(version => version.ArchivedAtPlayerLevel),
            ]
            : [];

    /// <summary>
    /// Returns the reward for exchanging the items of an archived version: the promised one if the exchange was already offered,
    /// otherwise the configured one. Without a reward (null), the exchange is not offered.
    /// </summary>
    public RewardEntry? GetRewardForArchivedItems(ItemChainVersionId versionId)
    {
        var task = SavedArchiveTasks?.Find(task => task.LinkId == versionId.PackedChainAndVersionIndex);
        var reward = task is { RewardSet: > 0 }
            ? RewardEntry.CreateForItem(task.RewardSet, task.RewardLevel, 1)
            : _rewardsForArchivedItemsByChainVersion.GetValueOrDefault(versionId);
        return reward.GetValidRewards().FirstOrDefault();
    }

    /// <summary>Archives the versions that end at this player level, and offers a reward for their items.</summary>
    public void ArchiveChainVersionsAtPlayerLevel(int playerLevel)
    {
        var chainVersions = GetChainVersionsArchivedAtPlayerLevel(playerLevel);
        if (chainVersions.Count == 0)
            return;
        var mainVersion = chainVersions.Find(chainVersion => _chains[chainVersion.ChainIndex].ChildChains.Count > 0) ?? chainVersions[0];
        var nextVersions = chainVersions.ConvertAll(chainVersion =>
            GetItemChain(chainVersion.ChainIndex)!.FindVersionByIndex(chainVersion.VersionIndex + 1)!
        );
        ArchiveChainVersionsAndOwnedItems(chainVersions, nextVersions);
        OfferRewardForArchivedItems(mainVersion.VersionId);
    }

    private void OfferRewardForArchivedItems(ItemChainVersionId versionId)
    {
        // Without a reward, the exchange is not offered to the player.
        var reward = GetRewardForArchivedItems(versionId);
        if (reward == null || SavedArchiveTasks!.Exists(task => task.LinkId == versionId))
            return;
        SavedArchiveTasks.Add(
            new(GetEndUnixSecondsOfNewArchiveTask(), versionId) { RewardSet = reward.Id, RewardLevel = reward.ItemLevel }
        );
    }

    /// <summary>
    /// Archives versions that should have been archived at an earlier player level, if the player still has items of them. This happens
    /// when the config has changed, or a level was passed without a level-up.
    /// </summary>
    public void ArchiveChainVersionsOfPassedPlayerLevels()
    {
        if (CurrentPlayerSave is not { } player)
            return;
        ActivateNewestChainVersions(player.User.Level);
        var ownedSetIds = GetSetIdsOfOwnedItems(player);
        var overdueVersions = GetArchivableChainVersions()
            .FindAll(chainVersion =>
                chainVersion.ArchivedAtPlayerLevel <= player.User.Level && ownedSetIds.Any(chainVersion.ContainsItemSet)
            );
        foreach (int level in overdueVersions.Select(chainVersion => chainVersion.ArchivedAtPlayerLevel).Distinct().Order())
            ArchiveChainVersionsAtPlayerLevel(level);
    }

    private void ActivateNewestChainVersions(int playerLevel)
    {
        foreach (var chainVersion in _chainVersions)
            ActivateChainVersionIfNewest(chainVersion, playerLevel);
    }

    private static HashSet<int> GetSetIdsOfOwnedItems(PlayerSave playerSave) =>
        [.. playerSave.GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.RewardsArea).Select(item => item.SetID)];

    /// <summary>Returns the given version, and the same version of each child chain.</summary>
    public List<ItemChainVersion> GetChainVersionAndChildChainVersions(ItemChainVersion chainVersion) =>
        [
            chainVersion,
            .. _chains[chainVersion.ChainIndex]
                .ChildChains.Select(child => child.FindVersionByIndex(chainVersion.VersionIndex))
                .OfType<ItemChainVersion>(),
        ];

    /// <summary>True if an active task still requires items from this version.</summary>
    private bool IsChainVersionRequestedByTask(ItemChainVersion chainVersion)
    {
        var versions = GetChainVersionAndChildChainVersions(chainVersion);
        return CurrentPlayerSave!.BoardTask.ActiveTasks.Exists(task => versions.Exists(task.RequiresItemOfChainVersion));
    }

    /// <summary>
    /// Archives versions of item chains. The next versions become active, and the player's archived items get other set IDs.
    /// </summary>
    public void ArchiveChainVersionsAndOwnedItems(List<ItemChainVersion> previousVersions, List<ItemChainVersion> newVersions)
    {
        var player = CurrentPlayerSave!;
        player.BoardTask.ActiveTasks.ForEach(KeepShownGoals);
        foreach (var version in newVersions.Where(version => version != null))
            ActivateChainVersionIfNewest(version, player.User.Level);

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
            FindPreviousVersion(goal.ItemSet) != null ? goal.ItemSet : GetSetIdInCurrentChainVersion(goal.ItemSet);

        void ArchiveSetID(ref int setID)
        {
            var version = FindPreviousVersion(setID);
            if (version == null)
                return;
            setID = CalculateSetIdAfterArchiving(setID, version);
            hasArchivedItems = true;
        }
    }

    /// <summary>
    /// Removes surplus spawners of a set. If the shelf already contains one, all others are surplus. Otherwise the player keeps the highest
    /// ones that are needed to merge one of the top level. Spawners on the board are returned, and the caller must remove them.
    /// </summary>
    public List<ItemEntity> RemoveSurplusSpawnersAndGetThoseLeftOnBoard(IEnumerable<ItemEntity> itemsOnBoard, int spawnerSetId)
    {
        var inventory = CurrentPlayerSave!.Inventory;
        var user = CurrentPlayerSave.User;
        var spawnersOnBoard = itemsOnBoard.Where(item => item.SetID == spawnerSetId).ToList();
        var spawnersInInventory = inventory.InventoryItems.FindAll(item => item.SetID == spawnerSetId);
        var wonSpawners = user.ActiveRewards.FindAll(reward => reward.SetID == spawnerSetId);

        List<(int Level, object Spawner)> allSpawners =
        [
            .. spawnersOnBoard.Select(item => (item.Level, (object)item)),
            .. spawnersInInventory.Select(item => (item.Level, (object)item)),
            .. wonSpawners.Select(reward => (reward.Level, (object)reward)),
        ];
        var surplus = FindSurplusSpawners(allSpawners, CountLevelOneSpawnersToKeep(spawnerSetId));
        var surplusOnBoard = surplus.OfType<ItemEntity>().Intersect(spawnersOnBoard).ToList();
        foreach (var item in surplus.OfType<ItemEntity>().Except(surplusOnBoard))
            inventory.InventoryItems.Remove(item);
        foreach (var reward in surplus.OfType<WonItemEntity>())
            user.RemoveWonItem(reward);
        return [.. surplusOnBoard.OrderBy(item => item.Level)];
    }

    private static List<object> FindSurplusSpawners(List<(int Level, object Spawner)> spawners, int levelOneSpawnerCountToKeep)
    {
        List<object> surplus = [];
        var keptValue = 0;
        foreach (var (level, spawner) in spawners.OrderByDescending(spawner => spawner.Level))
        {
            if (keptValue >= levelOneSpawnerCountToKeep)
                surplus.Add(spawner);
            else
                keptValue += MergeRules.CountLevelOneItems(level);
        }
        return surplus;
    }

    private int CountLevelOneSpawnersToKeep(int itemSetId)
    {
        var version = FindChainVersionOfItemSet(GetSetIdBeforeArchiving(itemSetId));
        var shelf = CurrentPlayerSave!.Inventory.SpawnerItems;
        var isShelved = version != null && shelf?.Exists(shelved => shelved.LinkID == version.VersionId.PackedChainAndVersionIndex) == true;
        if (isShelved)
            return 0;
        var topLevel = CurrentGame.MainBoardData.FindItems(itemSetId)?.Count ?? 1;
        return MergeRules.CountLevelOneItems(topLevel);
    }
}
