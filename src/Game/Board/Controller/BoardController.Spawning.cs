namespace RibbonRoom;

// Adds the items that come out of spawners and chests. The spawner has already spent its energy and chosen a free cell.
public partial class BoardController
{
    /// <summary>Throws the next item of a tapped spawner, box or chest to a free cell.</summary>
    /// <param name="spentEnergy">The energy spent on this tap. More energy can raise the level of the spawned item.</param>
    public void SpawnItem(ItemController spawner, Coordinate target, int spentEnergy)
    {
        // Raised before the spawn, because the spawn destroys a spawner that becomes empty.
        EventBus<BoardEvents.SpawnStarted>.Raise(new(spawner));
        switch (spawner.Data)
        {
            case RechargingSpawnerBoardItem data:
                SpawnFromRechargingSpawner(spawner, data, target, spentEnergy);
                break;
            case PerishableSpawnerBoardItem box:
                SpawnFromPerishableSpawner(spawner, box, target, spentEnergy);
                break;
            case ChestBoardItem chest:
                SpawnFromChest(spawner, chest, target);
                break;
            case TaskSupportChestBoardItem chest:
                SpawnFromTaskSupportChest(spawner, chest, target);
                break;
        }
    }

    /// <summary>Lets an auto spawner fill the free cells around it, as far as its capacity allows.</summary>
    /// <returns>True if there was a free cell.</returns>
    public bool TrySpawnIntoNeighborCells(ItemController spawner, AutoSpawnerBoardItem spawnerData)
    {
        var itemCount = (int)MathF.Ceiling(spawner.Entity.CurrentCapacity);
        var cells = GetFreeNeighborCoordinates(spawner.Entity.BoardIndex).Take(itemCount).ToList();
        if (cells.Count == 0)
            return false;
        foreach (var cell in cells)
        {
            var picked = spawnerData.PickRandomItem();
            if (picked?.Item != null)
                ThrowSpawnedItem(spawner, picked.Item, cell, picked.IsInJelly);
        }
        spawner.PlayClickAnimation();
        spawner.ChangeCurrentCapacity(-cells.Count, "autospawner spawn");
        return true;
    }

    private void SpawnFromRechargingSpawner(ItemController spawner, RechargingSpawnerBoardItem data, Coordinate target, int spentEnergy)
    {
        var isTutorialSpawn = !IsEventBoard && spawner.Entity.SpawnsTutorialItems();
        var picked = isTutorialSpawn ? data.TakeTutorialItem(spawner.Entity, ActiveTutorialStepId) : data.PickRandomItem();
        if (picked?.Item == null)
            return;
        var spawnedData = isTutorialSpawn ? picked.Item : GetItemRaisedByMultiplier(picked.Item, spentEnergy);
        SkipSportsBagTutorial(spawner.Entity);
        BoardEntity.CountSpawnEnergyInSession(spentEnergy, GetBoardType());
        ThrowSpawnedItem(spawner, spawnedData, target, picked.IsInJelly);
        SavePlayerData();
    }

    private void SpawnFromPerishableSpawner(ItemController spawner, PerishableSpawnerBoardItem box, Coordinate target, int spentEnergy)
    {
        var next = box.TakeNextItem((int)spawner.Entity.CurrentCapacity, spawner.Entity.Contents);
        if (next?.Item != null)
        {
            BoardEntity.CountSpawnEnergyInSession(spentEnergy, GetBoardType());
            ThrowSpawnedItem(spawner, GetItemRaisedByMultiplier(next.Item, spentEnergy), target, next.IsInJelly);
        }
        if (spawner.Entity.CurrentCapacity <= 0)
            ReplacePerishedSpawner(spawner, box.Remains);
        SavePlayerData();
    }

    private void SpawnFromChest(ItemController spawner, ChestBoardItem chest, Coordinate target)
    {
        var next = chest.TakeNextItem((int)spawner.Entity.CurrentCapacity);
        if (next?.Item != null)
        {
            if (next.Item.CanBeSpawnedOntoBoard())
                ThrowSpawnedItem(spawner, next.Item, target, next.IsInJelly);
            else
                LogManager.LogWarningAlways("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        }
        FinishSpawnFromChest(spawner);
    }

    private void SpawnFromTaskSupportChest(ItemController spawner, TaskSupportChestBoardItem chest, Coordinate target)
    {
        var pickedItem = TaskSupportChestHandler.Current!.PickChestItem(chest);
        var pickedData = BoardData.GetItemDataWithoutReplacement(pickedItem);
        if (pickedData?.CanBeSpawnedOntoBoard() == true)
            ThrowSpawnedItem(spawner, pickedData, target);
        FinishSpawnFromChest(spawner);
    }

    private BoardItemData GetItemRaisedByMultiplier(BoardItemData data, int energy) =>
        EnergyMultiplierHandler.GetItemRaisedByMultiplier(data, energy, BoardData, IsEventBoard);

    private void ThrowSpawnedItem(ItemController spawner, BoardItemData data, Coordinate cell, bool inJelly = false)
    {
        // The text that names the spawner in the reward history of the spawned item. For a box, it is made from the item data, and for any
        // other spawner from the saved item.
        var isFromBox = spawner.Data is PerishableSpawnerBoardItem;
        var source = isFromBox ? $"{spawner.Data}" : $"{spawner.Entity}";
        var origin = isFromBox ? ItemOrigin.FromBox : ItemOrigin.FromSpawner;
        var entity = ItemEntityFactory.Create(data.ToItemInfo().ToSavedItemInfo(), source, cell, inJelly);
        AddItem(entity, origin, spawner.GetCell().Node);
        ReportItemAction(DraggableItem.BoardActionType.Spawn, spawner.Entity.BoardIndex, cell, data, spawner.Data);
    }

    private void FinishSpawnFromChest(ItemController chest)
    {
        if (chest.Entity.CurrentCapacity <= 0)
        {
            PlaySpawnerVanishEffect(SpawnerVanishEffects.FindChestVanishEffect(chest.Data, BoardParticleData), chest.Node.WorldPosition);
            DestroyItem(chest);
        }
        SavePlayerData();
    }

    private void ReplacePerishedSpawner(ItemController spawner, BoardItemData? remains)
    {
        var entity = spawner.Entity;
        var effect = SpawnerVanishEffects.FindPerishableSpawnerVanishEffect(
            spawner.Data,
            hasNoReplacement: remains == null,
            BoardData,
            BoardParticleData
        );
        PlaySpawnerVanishEffect(effect, spawner.Node.WorldPosition);
        DestroyItem(spawner);
        if (remains == null)
            return;
        var remainsEntity = ItemEntityFactory.Create(remains.ToItemInfo(), $"{entity}", entity.BoardIndex);
        if (remains is MachineBoardItem)
            remainsEntity.CurrentTaskIndex = entity.CurrentTaskIndex;
        AddItem(remainsEntity, ItemOrigin.Remains);
    }

    private static void PlaySpawnerVanishEffect(string? effect, Vector2 position)
    {
        if (effect == null)
            return;
        VisualEffects.Play(effect, position);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
