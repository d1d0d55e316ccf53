namespace RibbonRoom;

public partial class ItemChainManager
{
    private readonly Dictionary<ItemChainLinkId, RewardEntry> _archiveRewardsByLink = [];

    public List<ItemChainLink> GetLinksWithArchiveLevel(int archiveLevel) => _links.FindAll(link => link.ArchiveLevel == archiveLevel);

    public List<ItemChainLink> GetArchivableLinks() => _links.FindAll(link => link.ArchiveLevel > 0);

    /// <summary>Returns the links whose spawners have a place on the shelf.</summary>
    public List<ItemChainLink> GetSpawnerShelfLinks() =>
        IsSpawnerShelfEnabled()
            ? [.. _links.Where(link => link.ArchiveLevel != 0 && !link.IsExcludedFromSpawnerShelf).OrderBy(link => link.ArchiveLevel)]
            : [];

    /// <summary>
    /// Returns the reward that the player gets for exchanging the items of an archived link. If the exchange has already been offered, this
    /// is the promised reward, and otherwise the configured one. Returns null if there is no reward. The exchange is then not offered.
    /// </summary>
    public RewardEntry? GetArchiveReward(ItemChainLinkId linkID)
    {
        var task = SavedArchiveTasks?.Find(task => task.LinkId == linkID.PackedChainAndLinkIndex);
        var reward = task is { RewardSet: > 0 }
            ? RewardEntry.CreateItem(task.RewardSet, task.RewardLevel, 1)
            : _archiveRewardsByLink.GetValueOrDefault(linkID);
        return reward.GetValidRewards().FirstOrDefault();
    }

    /// <summary>Archives the links whose last player level has been reached, and offers the player a reward for their items.</summary>
    public void ArchiveLinksAtPlayerLevel(int level)
    {
        var links = GetLinksWithArchiveLevel(level);
        if (links.Count == 0)
            return;
        var mainLink = links.Find(link => _chains[link.ChainIndex].ChildChains.Count > 0) ?? links[0];
        var nextLinks = links.ConvertAll(link => GetItemChain(link.ChainIndex)!.FindLinkByIndex(link.LinkIndex + 1)!);
        ArchiveLinksAndOwnedItems(links, nextLinks);

        // Without a reward, the exchange is not offered to the player.
        var reward = GetArchiveReward(mainLink.LinkID);
        if (reward == null || SavedArchiveTasks!.Exists(task => task.LinkId == mainLink.LinkID))
            return;
        SavedArchiveTasks.Add(new(GetArchiveTaskEndTime(), mainLink.LinkID) { RewardSet = reward.Id, RewardLevel = reward.Level });
    }

    /// <summary>
    /// Archives links that should have been archived at an earlier player level, if the player still has items of them. This happens when a
    /// level was passed without a level-up, or when the config has moved the archiving to an earlier level.
    /// </summary>
    public void ArchiveOverdueLinks()
    {
        if (Player is not { } player)
            return;
        foreach (var link in _links)
            ActivateLinkIfNewest(link, player.User.Level);
        var ownedSetIds = GetOwnedSetIds(player);
        var overdueLinks = GetArchivableLinks()
            .FindAll(link => link.ArchiveLevel <= player.User.Level && ownedSetIds.Any(link.ContainsItemSet));
        foreach (int level in overdueLinks.Select(link => link.ArchiveLevel).Distinct().Order())
            ArchiveLinksAtPlayerLevel(level);
    }

    private static HashSet<int> GetOwnedSetIds(BoardEntity boardEntity) =>
        boardEntity
            .Positions.Select(position => position?.Item)
            .Concat(boardEntity.Inventory.InventoryItems)
            .Select(item => item?.SetID ?? 0)
            .Concat(boardEntity.User.ActiveRewards.Select(reward => reward.SetID))
            .ToHashSet();

    /// <summary>Returns the link, and the link of the same generation in each child chain.</summary>
    public List<ItemChainLink> GetLinkWithChildLinks(ItemChainLink link) =>
        [link, .. _chains[link.ChainIndex].ChildChains.Select(child => child.FindLinkByIndex(link.LinkIndex)).OfType<ItemChainLink>()];

    /// <summary>True if an active task still requires items from this link.</summary>
    private bool AreLinkItemsRequestedByTask(ItemChainLink link)
    {
        var links = GetLinkWithChildLinks(link);
        return Player!.BoardTask.ActiveTasks.Exists(task => links.Exists(task.RequiresItemOfGeneration));
    }

    /// <summary>
    /// Archives links: the next link of each chain becomes active, and all items of the archived links that the player has get other set
    /// IDs.
    /// </summary>
    public void ArchiveLinksAndOwnedItems(List<ItemChainLink> previousLinks, List<ItemChainLink> newLinks)
    {
        var player = Player!;
        player.BoardTask.ActiveTasks.ForEach(KeepShownGoals);
        foreach (var link in newLinks.Where(link => link != null))
            ActivateLinkIfNewest(link, player.User.Level);

        var hasArchivedItems = false;
        foreach (var position in player.Positions)
            if (position.Item != null)
                ArchiveSetID(ref position.Item.SetID);
        foreach (var item in player.Inventory.InventoryItems)
            ArchiveSetID(ref item.SetID);
        foreach (var reward in player.User.ActiveRewards)
            ArchiveSetID(ref reward.SetID);

        if (hasArchivedItems)
            EventBusRaiser.SavePlayerData();
        EventBus<ItemRewardConversionEvents.ResetRewardImages>.Raise(new());
        EventBus<TaskEvents.UpdateTasksAfterChainChange>.Raise(new());
        HotSalesHandler.Current?.StartNewSalePeriod();

        ItemChainLink? FindPreviousLink(int setID) => previousLinks.Find(link => link.ContainsItemSet(setID));

        // Makes a task that stays open keep the items that its card shows now, because the player may already have collected them. Without
        // this, the task would require the items of the next generation. Items of other chains are saved in their current generation,
        // because the player can't make older ones any more.
        void KeepShownGoals(CustomerTask task)
        {
            var isOfEarlierLevel = task.CreatedAtLevel >= 1 && task.CreatedAtLevel < player.User.Level;
            var outlivesLink =
                task.BoardTaskType is BoardTaskType.TimeLimited or BoardTaskType.Sweeper or BoardTaskType.Short
                || (task.BoardTaskType == BoardTaskType.GemIndex && isOfEarlierLevel);
            var canKeepGoals = outlivesLink || task.IsStaticTask;
            if (task.KeepOldItem || !canKeepGoals)
                return;

            var shownGoals = task.GetSavedGoals().ConvertAll(goal => new BoardTaskGoal(GetShownSetID(goal), goal.ItemLevel, goal.Quantity));
            var requiresPreviousLink = shownGoals.Exists(goal => FindPreviousLink(goal.ItemSet) != null);
            if (!task.IsStaticTask && !requiresPreviousLink)
                return;
            task.Goals = shownGoals;
            task.KeepOldItem = true;
        }

        int GetShownSetID(BoardTaskGoal goal) =>
            FindPreviousLink(goal.ItemSet) != null ? goal.ItemSet : GetSetIdInCurrentGeneration(goal.ItemSet);

        void ArchiveSetID(ref int setID)
        {
            var link = FindPreviousLink(setID);
            if (link == null)
                return;
            setID = CalculateArchivedSetId(setID, link);
            hasArchivedItems = true;
        }
    }

    /// <summary>
    /// Removes the spawners of a set that the player no longer needs. If the shelf already contains one, all others are removed. Otherwise
    /// the player keeps the highest ones, as many as are needed to merge one of the top level. Spawners in the inventory and among the won
    /// items are removed here. For those on the board, the positions are returned, and the caller must clear them.
    /// </summary>
    public List<BoardPosition> RemoveUnneededSpawners(List<BoardPosition> boardPositions, int setID)
    {
        var inventory = Player!.Inventory;
        var user = Player.User;
        List<BoardPosition> sparePositions = [];
        List<(int Level, Action Remove)> spawners = [];
        foreach (var position in boardPositions.Where(position => position.Item?.ItemRuntimeData.ItemEntity?.SetID == setID))
            spawners.Add((GetLevel(position), () => sparePositions.Add(position)));
        foreach (var item in inventory.InventoryItems.Where(item => item.SetID == setID))
            spawners.Add((item.Level, () => inventory.InventoryItems.Remove(item)));
        foreach (var reward in user.ActiveRewards.Where(reward => reward.SetID == setID))
            spawners.Add((reward.Level, () => user.RemoveWonItem(reward)));

        var valueToKeep = GetSpawnerValueToKeep(setID);
        foreach (var (level, removeSpawner) in spawners.OrderByDescending(spawner => spawner.Level))
        {
            var isSpare = valueToKeep <= 0;
            valueToKeep -= GetFirstLevelItemCount(level);
            if (isSpare)
                removeSpawner();
        }
        return [.. sparePositions.OrderBy(GetLevel)];

        static int GetLevel(BoardPosition position) => position.Item!.ItemRuntimeData.ItemEntity.Level;
    }

    private int GetSpawnerValueToKeep(int setID)
    {
        var link = FindLinkOfItemSet(GetUnarchivedSetId(setID));
        var shelf = Player!.Inventory.SpawnerItems;
        var isShelved = link != null && shelf?.Exists(shelved => shelved.LinkID == link.LinkID.PackedChainAndLinkIndex) == true;
        if (isShelved)
            return 0;
        var topLevel = CurrentGame.MainBoardData.FindItems(setID)?.Count ?? 1;
        return GetFirstLevelItemCount(topLevel);
    }
}
