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
        var reward = ArchiveTasks?.Find(task => task.LinkId == linkID.Value) is { RewardSet: > 0 } open
            ? RewardEntry.CreateItem(open.RewardSet, open.RewardLevel, 1)
            : _archiveRewardsByLink.GetValueOrDefault(linkID);
        return reward.GetValidEntries().FirstOrDefault();
    }

    /// <summary>Retires what ends with the player's arrival at a level, and offers a trade for it.</summary>
    public void ArchiveLinksOfLevel(int level)
    {
        if (GetItemLinksAtArchiveLevel(level) is not { Count: > 0 } links)
            return;
        var shown = links.Find(link => _chains[link.ChainIndex].Children.Count > 0) ?? links[0];
        ArchiveOwnedItems(links, links.ConvertAll(link => GetItemChain(link.ChainIndex)!.GetLinkByIndex(link.LinkIndex + 1)!));
        // Where nothing is given for them, there is nothing to tell.
        if (GetArchiveReward(shown.LinkID) is { } reward && !ArchiveTasks!.Exists(task => task.LinkId == shown.LinkID))
            ArchiveTasks.Add(new(GetArchiveTaskEndTime(), shown.LinkID) { RewardSet = reward.Id, RewardLevel = reward.Level });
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
        player.BoardTask.ActiveTasks.ForEach(KeepOldOrder);
        foreach (var link in newLinks.Where(link => link != null))
            ActivateLinkIfNewest(link, player.User.Level);

        bool changed = false;
        foreach (var position in player.Positions)
            if (position.Item != null)
                Relabel(ref position.Item.SetID);
        foreach (var item in player.Inventory.InventoryItems)
            Relabel(ref item.SetID);
        foreach (var reward in player.User.ActiveRewards)
            Relabel(ref reward.SetID);

        if (changed)
            EventBusRaiser.SaveBoard();
        EventBus<ItemRewardConvertEvents.ResetRewardImages>.Raise(new());
        EventBus<TaskEvents.UpdateTasksAfterChainChange>.Raise(new());
        HotSalesHandler.Current?.StartNewPeriod();

        ItemLinkModel? LinkOf(int setID) => previousLinks.Find(link => link.ContainsItemSet(setID));

        // An order names the first generation and follows its chains from one to the next. One that outlives a link stays with all that
        // its card shows now: the player has gathered just that, and can make no other thing of a chain that moved on before.
        void KeepOldOrder(BoardTaskItem task)
        {
            bool outlivesLink =
                task.BoardTaskType is BoardTaskType.TimeLimited or BoardTaskType.Sweeper or BoardTaskType.Short
                || (task.BoardTaskType == BoardTaskType.GemIndex && task.CreatedAtLevel >= 1 && task.CreatedAtLevel < player.User.Level);
            if (task.KeepOldItem || !(outlivesLink || task.IsStaticTask))
                return;
            var shown = task.GetSavedGoals().ConvertAll(goal => new BoardTaskGoal(SetShownBy(goal), goal.ItemLevel, goal.Quantity));
            if (task.IsStaticTask || shown.Exists(goal => LinkOf(goal.ItemSet) != null))
                (task.Goals, task.KeepOldItem) = (shown, true);
        }

        int SetShownBy(BoardTaskGoal goal) => LinkOf(goal.ItemSet) != null ? goal.ItemSet : GetActiveLinkSetID(goal.ItemSet);

        void Relabel(ref int setID)
        {
            if (LinkOf(setID) is not { } link)
                return;
            setID = GetArchivedSetIDInLink(setID, link);
            changed = true;
        }
    }

    /// <summary>
    /// One top spawner's worth stays, the best pieces first, so that the player can fill its place on the shelf. Once it is filled, all go.
    /// Spares in the bag and among the won items are removed here; those on the board are returned for the caller to clear.
    /// </summary>
    public List<BoardPosition> RemoveSpareSpawners(List<BoardPosition> boardPositions, int setID)
    {
        var (inventory, user) = (Player!.Inventory, Player.User);
        var spares = boardPositions.Where(position => position.Item?.ItemRuntimeData.ItemEntity?.SetID == setID).OrderBy(LevelAt).ToList();
        List<(int Level, Action Keep, Action Drop)> pieces = [];
        foreach (var position in spares)
            pieces.Add((LevelAt(position), () => spares.Remove(position), () => { }));
        foreach (var item in inventory.InventoryItems.Where(item => item.SetID == setID))
            pieces.Add((item.Level, () => { }, () => inventory.InventoryItems.Remove(item)));
        foreach (var reward in user.ActiveRewards.Where(reward => reward.SetID == setID))
            pieces.Add((reward.Level, () => { }, () => user.RemoveWonItem(reward)));

        var link = FindLinkOfItemSet(GetSetIDFromArchivedID(setID));
        bool isShelved = link != null && inventory.SpawnerItems?.Exists(shelved => shelved.LinkID == link.LinkID.Value) == true;
        int missing = isShelved ? 0 : GetMergePoints(CurrentGame.MainBoardData.FindItems(setID)?.Count ?? 1);
        foreach (var piece in pieces.OrderByDescending(piece => piece.Level))
        {
            (missing > 0 ? piece.Keep : piece.Drop)();
            missing -= GetMergePoints(piece.Level);
        }
        return spares;

        static int LevelAt(BoardPosition position) => position.Item!.ItemRuntimeData.ItemEntity.Level;
    }
}
