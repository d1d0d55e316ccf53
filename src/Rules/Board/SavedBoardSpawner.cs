namespace RibbonRoom;

/// <summary>Takes items out of spawners, chests and boxes of a saved board.</summary>
public sealed class SavedBoardSpawner(BoardData board, IRunningFeatures features)
{
    /// <summary>Puts the next item of a tapped spawner on a free position. A spawner that is used up disappears or leaves another item.</summary>
    /// <param name="spentEnergy">The energy spent on this tap. More energy can raise the level of the spawned item.</param>
    /// <param name="maxTutorialItemCount">The active tutorial step gets no more than this many of the spawner's tutorial items.</param>
    public SavedSpawn SpawnOnTap(
        BoardPositionEntity spawnerPosition,
        BoardPositionEntity target,
        int spentEnergy,
        int maxTutorialItemCount = int.MaxValue
    )
    {
        var spawner = spawnerPosition.Item!;
        var spawnerData = GetData(spawner);
        var picked = PickItem(spawner, spawnerData, spentEnergy, maxTutorialItemCount);
        var isUsedUp = spawnerData is not RechargingSpawnerBoardItem && spawner.CurrentCapacity <= 0;
        var spawned = picked == null ? null : CreateSpawnedItem(spawner, spawnerData, picked);
        var remains = isUsedUp ? CreateRemains(spawner, spawnerData) : null;

        if (spawned != null)
            BoardPositionEntity.SetItems((target, spawned));
        if (isUsedUp)
            BoardPositionEntity.SetItems((spawnerPosition, remains));
        return new(HasGivenItem: spawned != null, isUsedUp);
    }

    /// <summary>Lets an auto spawner put random items on free positions, as many as it holds.</summary>
    /// <returns>The positions with the new items.</returns>
    public List<BoardPositionEntity> SpawnAutomatically(ItemEntity spawner, List<BoardPositionEntity> freePositions, long spawnTimeMs)
    {
        var spawnerData = (AutoSpawnerBoardItem)GetData(spawner);
        var itemCount = Math.Min(freePositions.Count, (int)MathF.Ceiling(spawner.CurrentCapacity));
        List<(BoardPositionEntity Position, ItemEntity? Item)> spawned = [];
        foreach (var position in freePositions.Take(itemCount))
        {
            var picked = spawnerData.PickRandomItem();
            if (picked?.Item != null)
                spawned.Add((position, CreateSpawnedItem(spawner, spawnerData, picked)));
        }

        BoardPositionEntity.SetItems([.. spawned]);
        SpawnerCharge charge = new(spawnerData, spawner);
        charge.ChangeCapacity(-itemCount, "autospawner spawn");
        charge.RestartRechargeAfterAutoSpawn(spawnTimeMs);
        return spawned.ConvertAll(spawn => spawn.Position);
    }

    /// <summary>Replaces a box that offers several items with the one that the player has chosen.</summary>
    public void ReplaceChoiceBox(BoardPositionEntity position, BoardItemData chosenItem) =>
        BoardPositionEntity.SetItems((position, CreateItem(chosenItem.ToItemInfo(), $"{position.Item}")));

    private SpawnableItem? PickItem(ItemEntity spawner, BoardItemData spawnerData, int spentEnergy, int maxTutorialItemCount)
    {
        var remainingItemCount = (int)spawner.CurrentCapacity;
        switch (spawnerData)
        {
            case RechargingSpawnerBoardItem rechargingSpawner when !board.IsEventBoard() && spawner.SpawnsTutorialItems():
                return rechargingSpawner.PickNextTutorialItem(spawner, maxTutorialItemCount);
            case RechargingSpawnerBoardItem rechargingSpawner:
                return RaiseLevelByEnergyMultiplier(rechargingSpawner.PickRandomItem(), spentEnergy);
            case PerishableSpawnerBoardItem box:
                return RaiseLevelByEnergyMultiplier(box.PickNextItem(remainingItemCount, spawner.Contents), spentEnergy);
            case ChestBoardItem chest:
                return KeepIfAllowedOnBoard(chest.PickNextItem(remainingItemCount));
            case TaskSupportChestBoardItem chest:
                var neededItem = board.GetItemData(features.GetHandler<ITaskSupportChestFiller>()!.PickItemFromChest(chest));
                return neededItem == null ? null : KeepIfAllowedOnBoard(new() { Item = neededItem });
            default:
                return null;
        }
    }

    private SpawnableItem? RaiseLevelByEnergyMultiplier(SpawnableItem? picked, int spentEnergy) =>
        picked?.Item == null
            ? null
            : new()
            {
                Item = CurrentGame.EnergyMultiplier.GetItemUpgradedByMultiplier(picked.Item, spentEnergy, board, board.IsEventBoard()),
                IsInJelly = picked.IsInJelly,
            };

    private static SpawnableItem? KeepIfAllowedOnBoard(SpawnableItem? picked)
    {
        if (picked?.Item == null || picked.Item.CanBeSpawnedOntoBoard())
            return picked?.Item == null ? null : picked;
        LogManager.LogWarningAlways("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        return null;
    }

    private ItemEntity CreateSpawnedItem(ItemEntity spawner, BoardItemData spawnerData, SpawnableItem spawned)
    {
        // The text that names the spawner in the spawned item's reward history.
        var source = spawnerData is PerishableSpawnerBoardItem ? $"{spawnerData}" : $"{spawner}";
        return CreateItem(spawned.Item.ToItemInfo().ToSavedItem(), source, spawned.IsInJelly);
    }

    private ItemEntity? CreateRemains(ItemEntity spawner, BoardItemData spawnerData)
    {
        if (spawnerData is not PerishableSpawnerBoardItem { Remains: { } remains })
            return null;
        var item = ItemEntityFactory.Create(remains.ToItemInfo(), $"{spawner}");
        if (remains is MachineBoardItem)
            item.CurrentTaskIndex = spawner.CurrentTaskIndex;
        return ItemStartState.Initialize(item, board);
    }

    private ItemEntity CreateItem(ItemInfo itemInfo, string source, bool isJelly = false) =>
        ItemStartState.Initialize(ItemEntityFactory.Create(itemInfo, source, isJelly: isJelly), board);

    private BoardItemData GetData(ItemEntity item) => board.GetItemData(item.ToItemInfo())!;
}

/// <param name="HasGivenItem">False if the spawner had no item that is allowed on the board.</param>
/// <param name="IsUsedUp">True if the spawner has left the board. Its remains may lie on its position.</param>
public readonly record struct SavedSpawn(bool HasGivenItem, bool IsUsedUp);
