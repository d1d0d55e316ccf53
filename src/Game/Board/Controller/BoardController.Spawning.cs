/*
 * Picks the items that spawners, boxes and chests give out and puts them on the board. SpawnItem
 * branches on the type of the spawner's data; each branch picks its item in its own way, and
 * ThrowSpawnedItemToCell creates the entity and adds it. Auto spawners enter through
 * TrySpawnIntoNeighborCells instead, which finds its own cells and lowers the capacity. The box
 * and chest branches read the capacity and, after the throw, remove a spawner that has zero or
 * less left.
 */
namespace RibbonRoom;

// Adds the items that come out of spawners and chests.
public partial class BoardController
{
    /// <summary>Throws the next item of a tapped spawner, box or chest to a free cell.</summary>
    /// <param name="spentEnergy">The energy spent on this tap. More energy can raise the level of the spawned item.</param>
    public void SpawnItem(ItemController spawner, Coordinate targetCoordinate, int spentEnergy)
    {
        // Raised before the spawn, because the spawn destroys a spawner that becomes empty.
        EventBus<BoardEvents.SpawnStarted>.Raise(new(spawner));
        // Data of a type not listed here spawns nothing, though the event above has been raised.
        switch (spawner.Data)
        {
            case RechargingSpawnerBoardItem data:
                SpawnFromRechargingSpawner(spawner, data, targetCoordinate, spentEnergy);
                break;
            case PerishableSpawnerBoardItem box:
                SpawnFromPerishableSpawner(spawner, box, targetCoordinate, spentEnergy);
                break;
            case ChestBoardItem chest:
                SpawnFromChest(spawner, chest, targetCoordinate);
                break;
            case TaskSupportChestBoardItem chest:
                SpawnFromTaskSupportChest(spawner, chest, targetCoordinate);
                break;
        }
    }

    /// <summary>Lets an auto spawner fill the free cells around it.</summary>
    /// <returns>True if there was a free cell.</returns>
    public bool TrySpawnIntoNeighborCells(ItemController spawner, AutoSpawnerBoardItem spawnerData)
    {
        // Rounding up lets a started charge count as a whole item: capacity 2.3 asks for 3 cells,
        // and with only 2 free ones it fills those and is lowered by 2. At zero or less, Take
        // yields nothing, so the method returns false even beside free cells.
        var itemCount = (int)MathF.Ceiling(spawner.Entity.CurrentCapacity);
        var cells = GetFreeNeighborCoordinatesDiagonalsLast(spawner.Entity.BoardIndex).Take(itemCount).ToList();
        if (cells.Count == 0)
            return false;
        foreach (var cell in cells)
        {
            var picked = spawnerData.PickRandomItem();
            if (picked?.Item != null)
                ThrowSpawnedItemToCell(spawner, picked.Item, cell, picked.IsInJelly);
        }
        spawner.PlayClickAnimation();
        // Counts cells, not thrown items, so a cell whose pick came back empty costs capacity too.
        spawner.ChangeSpawnerCapacity(-cells.Count, "autospawner spawn");
        return true;
    }

    private void SpawnFromRechargingSpawner(
        ItemController spawner,
        RechargingSpawnerBoardItem spawnerData,
        Coordinate targetCoordinate,
        int spentEnergy
    )
    {
        var isTutorialSpawn = !IsEventBoard && spawner.Entity.SpawnsTutorialItems();
        var picked = isTutorialSpawn
            ? spawnerData.PickNextTutorialItem(spawner.Entity, ActiveTutorialStepId)
            : spawnerData.PickRandomItem();
        // Without a pick, neither the energy count nor the save below is reached.
        if (picked?.Item == null)
            return;
        // Tutorial items keep their level whatever energy was spent; only random picks go through
        // the multiplier.
        var spawnedData = isTutorialSpawn ? picked.Item : GetItemUpgradedByEnergyMultiplier(picked.Item, spentEnergy);
        SkipSportsBagTutorialIfTapped(spawner.Entity);
        PlayerSave.CountEnergySpentOnSpawningInSession(spentEnergy, GetBoardType());
        ThrowSpawnedItemToCell(spawner, spawnedData, targetCoordinate, picked.IsInJelly);
        SavePlayerData();
    }

    private void SpawnFromPerishableSpawner(
        ItemController spawner,
        PerishableSpawnerBoardItem spawnerData,
        Coordinate targetCoordinate,
        int spentEnergy
    )
    {
        // Read once, so the pick and the emptiness check below use the same number even if the
        // spawn changes the entity.
        var remainingCapacity = spawner.Entity.CurrentCapacity;
        var next = spawnerData.PickNextItem((int)remainingCapacity, spawner.Entity.Contents);
        if (next?.Item != null)
        {
            PlayerSave.CountEnergySpentOnSpawningInSession(spentEnergy, GetBoardType());
            ThrowSpawnedItemToCell(spawner, GetItemUpgradedByEnergyMultiplier(next.Item, spentEnergy), targetCoordinate, next.IsInJelly);
        }
        // Must follow the throw, which still needs the spawner's entity and the cell it stands on.
        if (remainingCapacity <= 0)
            ReplacePerishedSpawner(spawner, spawnerData.Remains);
        SavePlayerData();
    }

    private void SpawnFromChest(ItemController spawner, ChestBoardItem chestData, Coordinate targetCoordinate)
    {
        var next = chestData.PickNextItem(remainingItemCount: (int)spawner.Entity.CurrentCapacity);
        if (next?.Item != null)
        {
            // An item that can't lie on the board is only logged; the chest is still removed below
            // if it is empty.
            if (next.Item.CanBeSpawnedOntoBoard())
                ThrowSpawnedItemToCell(spawner, next.Item, targetCoordinate, next.IsInJelly);
            else
                LogManager.LogWarningAlways("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        }
        RemoveChestIfEmptyAndSave(spawner);
    }

    private void SpawnFromTaskSupportChest(ItemController spawner, TaskSupportChestBoardItem chestData, Coordinate targetCoordinate)
    {
        // A current handler is required here. An item without data, or one that can't lie on the
        // board, is dropped without a log.
        var pickedItem = TaskSupportChestHandler.Current!.PickItemFromChest(chestData);
        var pickedData = BoardData.GetItemData(pickedItem);
        if (pickedData?.CanBeSpawnedOntoBoard() == true)
            ThrowSpawnedItemToCell(spawner, pickedData, targetCoordinate);
        RemoveChestIfEmptyAndSave(spawner);
    }

    private BoardItemData GetItemUpgradedByEnergyMultiplier(BoardItemData itemData, int spentEnergy) =>
        EnergyMultiplierHandler.GetItemUpgradedByMultiplier(itemData, spentEnergy, BoardData, IsEventBoard);

    private void ThrowSpawnedItemToCell(ItemController spawner, BoardItemData itemData, Coordinate targetCoordinate, bool isInJelly = false)
    {
        // "source" is the text that names the spawner in the spawned item's reward history.
        var isFromBox = spawner.Data is PerishableSpawnerBoardItem;
        var source = isFromBox ? $"{spawner.Data}" : $"{spawner.Entity}";
        var origin = isFromBox ? ItemOrigin.FromBox : ItemOrigin.FromSpawner;
        var entity = ItemEntityFactory.Create(itemData.ToItemInfo().ToSavedItem(), source, targetCoordinate, isInJelly);
        AddItem(entity, origin, spawner.GetCell().Node);
        ReportItemAction(ItemPointerInput.BoardActionType.Spawn, spawner.Entity.BoardIndex, targetCoordinate, itemData, spawner.Data);
    }

    private void RemoveChestIfEmptyAndSave(ItemController chest)
    {
        if (chest.Entity.CurrentCapacity <= 0)
        {
            // Played before the removal because it reads the chest's data and position.
            PlaySpawnerVanishEffect(SpawnerVanishEffects.FindChestEffectName(chest.Data, BoardParticleData), chest.Node.WorldPosition);
            RemoveItem(chest);
        }
        SavePlayerData();
    }

    private void ReplacePerishedSpawner(ItemController spawner, BoardItemData? replacement)
    {
        // Kept in a local because the board index, the task index and the source text are needed
        // after the spawner is removed.
        var entity = spawner.Entity;
        var effect = SpawnerVanishEffects.FindPerishableSpawnerEffectName(
            spawner.Data,
            hasNoReplacement: replacement == null,
            BoardData,
            BoardParticleData
        );
        PlaySpawnerVanishEffect(effect, spawner.Node.WorldPosition);
        // The old item has to leave first, as the remains are added at the same board index.
        RemoveItem(spawner);
        if (replacement == null)
            return;
        var remainsEntity = ItemEntityFactory.Create(replacement.ToItemInfo(), $"{entity}", entity.BoardIndex);
        // The remains are a new entity, so a machine gets the old task index copied and continues
        // from there.
        if (replacement is MachineBoardItem)
            remainsEntity.CurrentTaskIndex = entity.CurrentTaskIndex;
        AddItem(remainsEntity, ItemOrigin.Remains);
    }

    private static void PlaySpawnerVanishEffect(string? effectName, Vector2 position)
    {
        // No effect name means no sound either.
        if (effectName == null)
            return;
        VisualEffects.Play(effectName, position);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
