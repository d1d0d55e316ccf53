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
            case BoardItemSpawnerData data:
                SpawnFromSpawner(spawner, data, target, spentEnergy);
                break;
            case BoardItemPerishableSpawner box:
                SpawnFromPerishableSpawner(spawner, box, target, spentEnergy);
                break;
            case BoardItemChestSpawner chest:
                SpawnFromChest(spawner, chest, target);
                break;
            case BoardItemTaskSupportChest chest:
                SpawnFromTaskSupportChest(spawner, chest, target);
                break;
        }
    }

    /// <summary>Lets an auto spawner fill the free cells around it, as far as its capacity allows.</summary>
    /// <returns>True if there was a free cell.</returns>
    public bool TrySpawnIntoNeighborCells(ItemController spawner, BoardItemAutoSpawner spawnerData)
    {
        var itemCount = (int)MathF.Ceiling(spawner.Entity.CurrentCapacity);
        var cells = GetFreeNeighborCoordinates(spawner.Entity.BoardIndex).Take(itemCount).ToList();
        if (cells.Count == 0)
            return false;
        foreach (var cell in cells)
        {
            var picked = spawnerData.PickRandomItem();
            if (picked?.itemData != null)
                ThrowSpawnedItem(spawner, picked.itemData, cell, picked.IsLocked);
        }
        spawner.PlayClickAnimation();
        spawner.ChangeCurrentCapacity(-cells.Count, "autospawner spawn");
        return true;
    }

    private void SpawnFromSpawner(ItemController spawner, BoardItemSpawnerData data, Coordinate target, int spentEnergy)
    {
        var isTutorialSpawn = !IsEventBoard && spawner.Entity.SpawnsTutorialItems();
        var picked = isTutorialSpawn ? data.TakeTutorialItem(spawner.Entity, ActiveTutorialStepId) : data.PickRandomItem();
        if (picked?.itemData == null)
            return;
        var spawnedData = isTutorialSpawn ? picked.itemData : GetMultipliedItem(picked.itemData, spentEnergy);
        SkipSportsBagTutorial(spawner.Entity);
        BoardEntity.CountSpawnEnergyInSession(spentEnergy, GetBoardType());
        ThrowSpawnedItem(spawner, spawnedData, target, picked.IsLocked);
        Save();
    }

    private void SpawnFromPerishableSpawner(ItemController spawner, BoardItemPerishableSpawner box, Coordinate target, int spentEnergy)
    {
        var next = box.TakeNextItem((int)spawner.Entity.CurrentCapacity, spawner.Entity.Contents);
        if (next?.itemData != null)
        {
            BoardEntity.CountSpawnEnergyInSession(spentEnergy, GetBoardType());
            ThrowSpawnedItem(spawner, GetMultipliedItem(next.itemData, spentEnergy), target, next.IsLocked);
        }
        if (spawner.Entity.CurrentCapacity <= 0)
            ReplacePerishedSpawner(spawner, box.Remains);
        Save();
    }

    private void SpawnFromChest(ItemController spawner, BoardItemChestSpawner chest, Coordinate target)
    {
        var next = chest.TakeNextItem((int)spawner.Entity.CurrentCapacity);
        if (next?.itemData != null)
        {
            if (next.itemData.CanBeSpawnedOntoBoard())
                ThrowSpawnedItem(spawner, next.itemData, target, next.IsLocked);
            else
                LogManager.LogWarningAlways("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        }
        FinishSpawnFromChest(spawner);
    }

    private void SpawnFromTaskSupportChest(ItemController spawner, BoardItemTaskSupportChest chest, Coordinate target)
    {
        var pickedItem = TaskSupportChestHandler.Current!.PickChestItem(chest);
        var pickedData = BoardData.GetExactItemData(pickedItem);
        if (pickedData?.CanBeSpawnedOntoBoard() == true)
            ThrowSpawnedItem(spawner, pickedData, target);
        FinishSpawnFromChest(spawner);
    }

    private BoardItemData GetMultipliedItem(BoardItemData data, int energy) =>
        EnergyMultiplierHandler.GetItemWithLevelIncrease(data, energy, BoardData, IsEventBoard);

    private void ThrowSpawnedItem(ItemController spawner, BoardItemData data, Coordinate cell, bool inJelly = false)
    {
        // The reward history of the spawned item names a box by its item data, and any other spawner by its saved item.
        var isFromBox = spawner.Data is BoardItemPerishableSpawner;
        var source = isFromBox ? $"{spawner.Data}" : $"{spawner.Entity}";
        var origin = isFromBox ? ItemOrigin.FromBox : ItemOrigin.FromSpawner;
        var entity = ItemEntityFactory.Create(data.ToItemInfo().ToSavedItemInfo(), source, cell, inJelly);
        AddItem(entity, origin, spawner.GetCell().Node);
        ReportAction(DraggableItem.BoardActionType.Spawn, spawner.Entity.BoardIndex, cell, data, spawner.Data);
    }

    private void FinishSpawnFromChest(ItemController chest)
    {
        if (chest.Entity.CurrentCapacity <= 0)
        {
            PlayVanishingEffect(VanishingEffects.FindChestEffect(chest.Data, BoardParticleData), chest.Node.WorldPosition);
            DestroyItem(chest);
        }
        Save();
    }

    private void ReplacePerishedSpawner(ItemController spawner, BoardItemData? remains)
    {
        var entity = spawner.Entity;
        var effect = VanishingEffects.FindPerishableSpawnerEffect(
            spawner.Data,
            hasNoReplacement: remains == null,
            BoardData,
            BoardParticleData
        );
        PlayVanishingEffect(effect, spawner.Node.WorldPosition);
        DestroyItem(spawner);
        if (remains == null)
            return;
        var remainsEntity = ItemEntityFactory.Create(remains.ToItemInfo(), $"{entity}", entity.BoardIndex);
        if (remains is BoardItemProgressive)
            remainsEntity.CurrentTaskIndex = entity.CurrentTaskIndex;
        AddItem(remainsEntity, ItemOrigin.Remains);
    }

    private static void PlayVanishingEffect(string? effect, Vector2 position)
    {
        if (effect == null)
            return;
        VisualEffects.Play(effect, position);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
