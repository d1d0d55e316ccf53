namespace RibbonRoom;

public partial class ItemChainManager
{
    private readonly Dictionary<ItemLinkID, RewardEntry> _archiveRewardsByLink = [];

    public List<ItemLinkModel> GetItemLinksAtArchiveLevel(int archiveLevel) => _links.FindAll(link => link.ArchiveLevel == archiveLevel);

    public List<ItemLinkModel> GetArchivableLinks() => _links.FindAll(link => link.ArchiveLevel > 0);

    /// <summary>Those whose spawners have a place on the shelf.</summary>
    public List<ItemLinkModel> GetShelfLinksByArchiveLevel() =>
        IsSpawnerShelfEnabled()
            ? [.. _links.Where(link => link.ArchiveLevel != 0 && !link.ExcludeFromInventory).OrderBy(link => link.ArchiveLevel)]
            : [];

    /// <summary>What a trade brings: one that is open, what it promised. None is offered without it.</summary>
    public RewardEntry? GetArchiveReward(ItemLinkID linkID)
    {
        var task = ArchiveTasks?.Find(task => task.LinkId == linkID.Value);
        var reward = task is { RewardSet: > 0 }
            ? RewardEntry.CreateItem(task.RewardSet, task.RewardLevel, 1)
            : _archiveRewardsByLink.GetValueOrDefault(linkID);
        return reward.GetValidEntries().FirstOrDefault();
    }

    /// <summary>Retires what ends with the player's arrival at a level, and offers a trade for it.</summary>
    public void ArchiveLinksOfLevel(int level)
    {
        var links = GetItemLinksAtArchiveLevel(level);
        if (links.Count == 0)
            return;
        var mainLink = links.Find(link => _chains[link.ChainIndex].Children.Count > 0) ?? links[0];
        var nextLinks = links.ConvertAll(link => GetItemChain(link.ChainIndex)!.GetLinkByIndex(link.LinkIndex + 1)!);
        ArchiveOwnedItems(links, nextLinks);

        // Where nothing is given for them, there is nothing to tell.
        var reward = GetArchiveReward(mainLink.LinkID);
        if (reward == null || ArchiveTasks!.Exists(task => task.LinkId == mainLink.LinkID))
            return;
        ArchiveTasks.Add(new(GetArchiveTaskEndTime(), mainLink.LinkID) { RewardSet = reward.Id, RewardLevel = reward.Level });
    }

    /// <summary>
    /// A level may be passed without a level-up, and the balance may retire a link at a level that lies behind the player. What the
    /// player still holds of such links retires here.
    /// </summary>
    public void ArchiveOverdueLinks()
    {
        if (Player is not { } player)
            return;
        foreach (var link in _links)
            ActivateLinkIfNewest(link, player.User.Level);
        var held = GetOwnedSetIds(player);
        var overdue = GetArchivableLinks().FindAll(link => link.ArchiveLevel <= player.User.Level && held.Any(link.ContainsItemSet));
        foreach (int level in overdue.Select(link => link.ArchiveLevel).Distinct().Order())
            ArchiveLinksOfLevel(level);
    }

    private static HashSet<int> GetOwnedSetIds(BoardEntity boardEntity) =>
        boardEntity
            .Positions.Select(position => position?.Item)
            .Concat(boardEntity.Inventory.InventoryItems)
            .Select(item => item?.SetID ?? 0)
            .Concat(boardEntity.User.ActiveRewards.Select(reward => reward.SetID))
            .ToHashSet();

    /// <summary>The link, and the same link of every chain that grows out of its own.</summary>
    public List<ItemLinkModel> GetLinkWithChildLinks(ItemLinkModel link) =>
        [link, .. _chains[link.ChainIndex].Children.Select(child => child.GetLinkByIndex(link.LinkIndex)).OfType<ItemLinkModel>()];

    /// <summary>Whether an open order still takes what this link makes.</summary>
    private bool IsRequestedByTask(ItemLinkModel link)
    {
        var family = GetLinkWithChildLinks(link);
        return Player!.BoardTask.ActiveTasks.Exists(task => family.Exists(task.RequiresItemFromLink));
    }

    /// <summary>Retires links: their chains move on, and everything the player holds of them gets its archived id.</summary>
    public void ArchiveOwnedItems(List<ItemLinkModel> previousLinks, List<ItemLinkModel> newLinks)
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
            EventBusRaiser.SaveBoard();
        EventBus<ItemRewardConvertEvents.ResetRewardImages>.Raise(new());
        EventBus<TaskEvents.UpdateTasksAfterChainChange>.Raise(new());
        HotSalesHandler.Current?.StartNewPeriod();

        ItemLinkModel? FindPreviousLink(int setID) => previousLinks.Find(link => link.ContainsItemSet(setID));

        // An order names the first generation and follows its chains from one to the next. One that outlives a link stays with all that
        // its card shows now: the player has gathered just that, and can make no other thing of a chain that moved on before.
        void KeepShownGoals(BoardTaskItem task)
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

        int GetShownSetID(BoardTaskGoal goal) => FindPreviousLink(goal.ItemSet) != null ? goal.ItemSet : GetActiveLinkSetID(goal.ItemSet);

        void ArchiveSetID(ref int setID)
        {
            var link = FindPreviousLink(setID);
            if (link == null)
                return;
            setID = GetArchivedSetIDInLink(setID, link);
            hasArchivedItems = true;
        }
    }

    /// <summary>
    /// One top spawner's worth stays, the best pieces first, so that the player can fill its place on the shelf. Once it is filled, all go.
    /// Spares in the bag and among the won items are removed here; those on the board are returned for the caller to clear.
    /// </summary>
    public List<BoardPosition> RemoveSpareSpawners(List<BoardPosition> boardPositions, int setID)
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

        var link = FindLinkOfItemSet(GetSetIDFromArchivedID(setID));
        var isShelved = link != null && inventory.SpawnerItems?.Exists(shelved => shelved.LinkID == link.LinkID.Value) == true;
        var topLevel = CurrentGame.MainBoardData.FindItems(setID)?.Count ?? 1;
        var missingPoints = isShelved ? 0 : GetMergePoints(topLevel);
        foreach (var spawner in spawners.OrderByDescending(spawner => spawner.Level))
        {
            if (missingPoints <= 0)
                spawner.Remove();
            missingPoints -= GetMergePoints(spawner.Level);
        }
        return [.. sparePositions.OrderBy(GetLevel)];

        static int GetLevel(BoardPosition position) => position.Item!.ItemRuntimeData.ItemEntity.Level;
    }
}
