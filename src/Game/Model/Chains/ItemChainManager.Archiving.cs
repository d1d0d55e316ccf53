namespace RibbonRoom;

public partial class ItemChainManager
{
    private readonly Dictionary<ItemChainGenerationId, RewardEntry> _archiveRewardsByGeneration = [];

    public List<ItemChainGeneration> GetGenerationsWithArchiveLevel(int archiveLevel) =>
        _generations.FindAll(link => link.ArchiveLevel == archiveLevel);

    public List<ItemChainGeneration> GetArchivableGenerations() => _generations.FindAll(link => link.ArchiveLevel > 0);

    public List<ItemChainGeneration> GetSpawnerShelfGenerations() =>
        IsSpawnerShelfEnabled()
            ? [.. _generations.Where(link => link.ArchiveLevel != 0 && !link.IsExcludedFromSpawnerShelf).OrderBy(link => link.ArchiveLevel)]
            : [];

    /// <summary>
    /// Returns the reward for exchanging the items of an archived generation: the promised one if the exchange was already offered,
    /// otherwise the configured one. Without a reward (null), the exchange is not offered.
    /// </summary>
    public RewardEntry? GetArchiveReward(ItemChainGenerationId generationId)
    {
        var task = SavedArchiveTasks?.Find(task => task.LinkId == generationId.PackedChainAndGenerationIndex);
        var reward = task is { RewardSet: > 0 }
            ? RewardEntry.CreateForItem(task.RewardSet, task.RewardLevel, 1)
            : _archiveRewardsByGeneration.GetValueOrDefault(generationId);
        return reward.GetValidRewards().FirstOrDefault();
    }

    /// <summary>Archives the generations that end at this player level, and offers a reward for their items.</summary>
    public void ArchiveGenerationsAtPlayerLevel(int playerLevel)
    {
        var generations = GetGenerationsWithArchiveLevel(playerLevel);
        if (generations.Count == 0)
            return;
        var mainGeneration = generations.Find(generation => _chains[generation.ChainIndex].ChildChains.Count > 0) ?? generations[0];
        var nextGenerations = generations.ConvertAll(generation =>
            GetItemChain(generation.ChainIndex)!.FindGenerationByIndex(generation.GenerationIndex + 1)!
        );
        ArchiveGenerationsAndOwnedItems(generations, nextGenerations);
        OfferRewardForArchivedItems(mainGeneration.GenerationId);
    }

    private void OfferRewardForArchivedItems(ItemChainGenerationId generationId)
    {
        // Without a reward, the exchange is not offered to the player.
        var reward = GetArchiveReward(generationId);
        if (reward == null || SavedArchiveTasks!.Exists(task => task.LinkId == generationId))
            return;
        SavedArchiveTasks.Add(new(GetEndTimeOfNewArchiveTask(), generationId) { RewardSet = reward.Id, RewardLevel = reward.ItemLevel });
    }

    /// <summary>
    /// Archives generations that should have been archived at an earlier player level, if the player still has items of them. This happens
    /// when the config has changed, or a level was passed without a level-up.
    /// </summary>
    public void ArchiveOverdueGenerations()
    {
        if (Player is not { } player)
            return;
        foreach (var generation in _generations)
            ActivateGenerationIfNewest(generation, player.User.Level);
        var ownedSetIds = GetSetIdsOfOwnedItems(player);
        var overdueGenerations = GetArchivableGenerations()
            .FindAll(generation => generation.ArchiveLevel <= player.User.Level && ownedSetIds.Any(generation.ContainsItemSet));
        foreach (int level in overdueGenerations.Select(generation => generation.ArchiveLevel).Distinct().Order())
            ArchiveGenerationsAtPlayerLevel(level);
    }

    private static HashSet<int> GetSetIdsOfOwnedItems(PlayerSave playerSave) =>
        playerSave
            .Positions.Select(position => position?.Item)
            .Concat(playerSave.Inventory.InventoryItems)
            .Select(item => item?.SetID ?? 0)
            .Concat(playerSave.User.ActiveRewards.Select(reward => reward.SetID))
            .ToHashSet();

    /// <summary>Returns the given generation, and the same generation of each child chain.</summary>
    public List<ItemChainGeneration> GetGenerationAndItsChildren(ItemChainGeneration generation) =>
        [
            generation,
            .. _chains[generation.ChainIndex]
                .ChildChains.Select(child => child.FindGenerationByIndex(generation.GenerationIndex))
                .OfType<ItemChainGeneration>(),
        ];

    /// <summary>True if an active task still requires items from this generation.</summary>
    private bool IsGenerationRequestedByTask(ItemChainGeneration generation)
    {
        var links = GetGenerationAndItsChildren(generation);
        return Player!.BoardTask.ActiveTasks.Exists(task => links.Exists(task.RequiresItemOfGeneration));
    }

    /// <summary>
    /// Archives generations of item chains. The next generations become active, and the player's archived items get other set IDs.
    /// </summary>
    public void ArchiveGenerationsAndOwnedItems(List<ItemChainGeneration> previousGenerations, List<ItemChainGeneration> newGenerations)
    {
        var player = Player!;
        player.BoardTask.ActiveTasks.ForEach(KeepShownGoals);
        foreach (var link in newGenerations.Where(link => link != null))
            ActivateGenerationIfNewest(link, player.User.Level);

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
        EventBus<ItemRewardConversionEvents.UpdateRewardImagesAfterItemChainChange>.Raise(new());
        EventBus<TaskEvents.UpdateTasksAfterItemChainChange>.Raise(new());
        HotSalesHandler.Current?.StartNewSalePeriod();

        ItemChainGeneration? FindPreviousLink(int setID) => previousGenerations.Find(link => link.ContainsItemSet(setID));

        // Saves the items that the task's card shows now, because the player may already have collected them. Otherwise the task would
        // require the items of the next generation. Items of other chains are saved in their current generation, because the player can't
        // make older ones any more.
        void KeepShownGoals(CustomerTask task)
        {
            var isOfEarlierLevel = task.CreatedAtLevel >= 1 && task.CreatedAtLevel < player.User.Level;
            var outlivesLink =
                task.BoardTaskType is BoardTaskType.TimeLimited or BoardTaskType.Sweeper or BoardTaskType.Short
                || (task.BoardTaskType == BoardTaskType.GemIndex && isOfEarlierLevel);
            var canKeepGoals = outlivesLink || task.IsStaticTask;
            if (task.KeepOldItem || !canKeepGoals)
                return;

            var shownGoals = task.GetSavedGoals().ConvertAll(goal => new TaskGoal(GetShownSetID(goal), goal.ItemLevel, goal.Quantity));
            var requiresPreviousLink = shownGoals.Exists(goal => FindPreviousLink(goal.ItemSet) != null);
            if (!task.IsStaticTask && !requiresPreviousLink)
                return;
            task.Goals = shownGoals;
            task.KeepOldItem = true;
        }

        int GetShownSetID(TaskGoal goal) =>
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
    /// Removes surplus spawners of a set. If the shelf already contains one, all others are removed. Otherwise the player keeps the highest
    /// ones that are needed to merge one of the top level. For spawners on the board, the positions are returned, and the caller must clear
    /// them.
    /// </summary>
    public List<BoardPosition> RemoveSurplusSpawnersOutsideBoard(List<BoardPosition> boardPositions, int spawnerSetId)
    {
        var inventory = Player!.Inventory;
        var user = Player.User;
        List<BoardPosition> sparePositions = [];
        List<(int Level, Action Remove)> spawners = [];
        foreach (var position in boardPositions.Where(position => position.Item?.ItemRuntimeData.ItemEntity?.SetID == spawnerSetId))
            spawners.Add((GetLevel(position), () => sparePositions.Add(position)));
        foreach (var item in inventory.InventoryItems.Where(item => item.SetID == spawnerSetId))
            spawners.Add((item.Level, () => inventory.InventoryItems.Remove(item)));
        foreach (var reward in user.ActiveRewards.Where(reward => reward.SetID == spawnerSetId))
            spawners.Add((reward.Level, () => user.RemoveWonItem(reward)));

        RemoveSurplusSpawners(spawners, GetSpawnerValueToKeep(spawnerSetId));
        return [.. sparePositions.OrderBy(GetLevel)];

        static int GetLevel(BoardPosition position) => position.Item!.ItemRuntimeData.ItemEntity.Level;
    }

    private static void RemoveSurplusSpawners(List<(int Level, Action Remove)> spawners, int valueToKeep)
    {
        var keptValue = 0;
        foreach (var (level, removeSpawner) in spawners.OrderByDescending(spawner => spawner.Level))
        {
            if (keptValue >= valueToKeep)
                removeSpawner();
            else
                keptValue += GetLevelOneItemsNeeded(level);
        }
    }

    private int GetSpawnerValueToKeep(int setID)
    {
        var link = FindGenerationOfItemSet(GetUnarchivedSetId(setID));
        var shelf = Player!.Inventory.SpawnerItems;
        var isShelved = link != null && shelf?.Exists(shelved => shelved.LinkID == link.GenerationId.PackedChainAndGenerationIndex) == true;
        if (isShelved)
            return 0;
        var topLevel = CurrentGame.MainBoardData.FindItems(setID)?.Count ?? 1;
        return GetLevelOneItemsNeeded(topLevel);
    }
}
