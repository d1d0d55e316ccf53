namespace VevazAzovaz.Model;

public partial class ItemChainManager
{
    // Kept apart from the configuration, which is shared, because feature items are swapped for their stand-ins here.
    private readonly Dictionary<ItemLinkID, ItemInfo> _archiveRewards = [];

    public List<ItemLinkModel> GetItemLinksAtArchiveLevel(int archiveLevel) => _links.FindAll(link => link.ArchiveLevel == archiveLevel);

    public List<ItemLinkModel> GetPossibleArchiveLinks() => _links.FindAll(link => link.ArchiveLevel > 0);

    public List<ItemLinkModel> GetAllLinksOrderedByArchiveLevel(bool excludeZero, bool excludeInventory) =>
        [
            .. _links
                .Where(link => !(excludeZero && link.ArchiveLevel == 0) && !(excludeInventory && DataOf(link)!.ExcludeFromInventory))
                .OrderBy(link => link.ArchiveLevel),
        ];

    /// <summary>The first chain that is a generation behind the first one, or else the first one.</summary>
    public (int ChainIndex, int LinkIndex) GetNextArchivedChainAndLink()
    {
        var links = _activeLinksByChain.Values;
        return links.FirstOrDefault(link => link.LinkIndex < links.First().LinkIndex) is { } behind
            ? (behind.ChainIndex, behind.LinkIndex)
            : (0, ActiveLinkOf(0)?.LinkIndex ?? 0);
    }

    public GameItemReward? GetArchiveReward(ItemLinkID linkID) =>
        _archiveRewards.TryGetValue(linkID, out var item) ? new GameItemReward { SetIDLevel = item.ToString(), Quantity = 1 } : null;

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        foreach (var (linkID, item) in _archiveRewards.ToList())
            if (ItemRewardConvertHandler.TryGetBackupItem(e.ItemRewardConvertType, e.ConvertConfigs, item.SetID, item.Level, out var other))
                _archiveRewards[linkID] = other;
    }

    /// <summary>Retires what ends with the player's arrival at a level, and offers a trade for it.</summary>
    /// <returns>The link to tell the player of; none when nothing ends here.</returns>
    public ItemLinkModel? RetireLinksAt(int level)
    {
        if (GetItemLinksAtArchiveLevel(level) is not { Count: > 0 } links)
            return null;
        var shown = links.Find(link => GetItemChainData(link.ChainIndex)!.GetChildrenList().Count > 0) ?? links[0];
        ReplaceOldSetIDs(links, links.ConvertAll(link => GetItemChain(link.ChainIndex)!.GetLinkByIndex(link.LinkIndex + 1)!));
        ArchiveTasks!.Add(new(GetArchiveTaskEndTime(), shown.LinkID));
        return shown;
    }

    /// <summary>Retires links: their chains move on, and everything the player holds of them gets its archived id.</summary>
    public void ReplaceOldSetIDs(List<ItemLinkModel> previousLinks, List<ItemLinkModel> newLinks)
    {
        var player = Player!;
        foreach (var link in newLinks.Where(link => link != null))
            ActivateIfNewest(link, player.User.Level);

        bool changed = false;
        foreach (var position in player.Positions)
            if (position.Item != null)
                Relabel(ref position.Item.SetID);
        foreach (var position in Live.ShownBoard?.Positions ?? [])
            if (position.Item?.ItemRuntimeData.ItemEntity is { } shown)
                Relabel(ref shown.SetID);
        foreach (var item in player.Inventory.InventoryItems)
            Relabel(ref item.SetID);
        foreach (var reward in player.User.ActiveRewards)
            Relabel(ref reward.SetID);

        foreach (var task in player.BoardTask.ActiveTasks)
        {
            bool outlivesLink =
                task.BoardTaskType is BoardTaskType.TimeLimited or BoardTaskType.Sweeper
                || (task.BoardTaskType == BoardTaskType.GemIndex && task.CreatedAtLevel >= 1 && task.CreatedAtLevel < player.User.Level);
            if (task.IsStaticTask || (outlivesLink && task.Goals?.Exists(goal => LinkOf(goal.ItemSet) != null) == true))
                task.KeepOldItem = true;
        }
        foreach (var card in Live.ShownBoard?.GetBoardTaskController()?.BoardTaskItemControllers ?? [])
            card.UpdateGoalUI(true, true);

        if (changed)
            EventBusRaiser.SaveBoard(0);
        EventBus<ItemRewardConvertEvent.ResetRewardImages>.Raise(new());
        EventBus<TaskEvent.CheckTaskDiscoveryStatus>.Raise(new());
        Live.Features?.GetHotSalesHandler()?.Refresh();

        ItemLinkModel? LinkOf(int setID) => previousLinks.Find(link => link.ContainsItemSet(setID));

        void Relabel(ref int setID)
        {
            if (LinkOf(setID) is not { } link)
                return;
            setID = ArchiveSetID(setID, link);
            changed = true;
        }
    }

    /// <summary>
    /// The player keeps one top spawner's worth of a retired spawner, the best pieces first. Spares in the bag and among the won items
    /// are removed here; those on the board are returned for the caller to clear.
    /// </summary>
    public List<BoardPosition> GetSpawnersToRemoveByArchive(List<BoardPosition> boardPositions, int setID)
    {
        var (inventory, user) = (Player!.Inventory, Player.User);
        var spares = boardPositions.Where(position => position.Item?.ItemRuntimeData.ItemEntity?.SetID == setID).OrderBy(LevelAt).ToList();
        int heldID = GetCurrentIDFromSetID(setID);
        List<(int Level, Action Keep, Action Drop)> pieces = [];
        foreach (var position in spares)
            pieces.Add((LevelAt(position), () => spares.Remove(position), () => { }));
        foreach (var item in inventory.InventoryItems.Where(item => item.SetID == heldID))
            pieces.Add((item.Level, () => { }, () => inventory.RemoveWhere(candidate => candidate == item)));
        foreach (var reward in user.ActiveRewards.Where(reward => reward.SetID == heldID))
            pieces.Add((reward.Level, () => { }, () => user.RemoveActiveReward(reward)));

        var link = GetItemLinkWithItemSet(GetSetIDFromArchivedID(setID));
        bool isShelved = link != null && inventory.SpawnerItems?.Exists(shelved => shelved.LinkID == link.LinkID.Value) == true;
        int missing = isShelved ? 0 : PointsOf(Live.MainBoard.GetBoardItemSetItems(setID)?.Count ?? 1);
        foreach (var piece in pieces.OrderByDescending(piece => piece.Level))
        {
            (missing > 0 ? piece.Keep : piece.Drop)();
            missing -= PointsOf(piece.Level);
        }
        return spares;

        static int LevelAt(BoardPosition position) => position.Item!.ItemRuntimeData.ItemEntity.Level;
    }
}
