namespace RibbonRoom;

// What comes out of spawners and chests. The item has paid and chosen a free cell before it asks.
public partial class BoardController
{
    /// <summary>Throws what a tapped item gives to a free cell.</summary>
    /// <param name="spentEnergy">The energy, which may raise the level of what comes.</param>
    public void Spawn(ItemController spawner, Coordinate target, int spentEnergy)
    {
        // While the spawner is still there: this may use it up.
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
                if (
                    BoardData.GetExactItemData(TaskSupportChestHandler.Current!.PickChestItem(chest)) is { } help
                    && help.CanBeThrownOntoBoard()
                )
                    ThrowSpawnedItem(spawner, help, target);
                FinishChestSpawn(spawner);
                break;
        }
    }

    /// <summary>Lets an auto spawner drop what it holds on the free cells around it.</summary>
    /// <returns>Whether there was room.</returns>
    public bool SpawnIntoNeighborCells(ItemController spawner, BoardItemAutoSpawner spawnerData)
    {
        var count = (int)MathF.Ceiling(spawner.Entity.CurrentCapacity);
        var cells = GetFreeNeighborCoordinates(spawner.Entity.BoardIndex).Take(count).ToList();
        if (cells.Count == 0)
            return false;
        foreach (var cell in cells)
            if (spawnerData.PickRandomItem() is { itemData: { } data } drawn)
                ThrowSpawnedItem(spawner, data, cell, drawn.IsLocked);
        spawner.PlayClickAnimation();
        spawner.ChangeCurrentCapacity(-cells.Count, "autospawner spawn");
        return true;
    }

    private void SpawnFromSpawner(ItemController spawner, BoardItemSpawnerData data, Coordinate target, int spentEnergy)
    {
        var scripted = !IsEventBoard && spawner.Entity.IsInTutorialState();
        var drawn = scripted ? data.TakeTutorialItem(spawner.Entity, ActiveTutorialStepId) : data.PickRandomItem();
        if (drawn?.itemData is not { } given)
            return;
        if (!scripted)
            given = ApplyEnergyMultiplier(given, spentEnergy);
        SkipSportsBagTutorial(spawner.Entity);
        BoardEntity.CountSpawnEnergyInSession(spentEnergy, GetBoardType());
        ThrowSpawnedItem(spawner, given, target, drawn.IsLocked);
        Save();
    }

    private void SpawnFromPerishableSpawner(ItemController spawner, BoardItemPerishableSpawner box, Coordinate target, int spentEnergy)
    {
        if (box.TakeNextItem((int)spawner.Entity.CurrentCapacity, spawner.Entity.Contents) is { itemData: { } given } drawn)
        {
            BoardEntity.CountSpawnEnergyInSession(spentEnergy, GetBoardType());
            ThrowSpawnedItem(spawner, ApplyEnergyMultiplier(given, spentEnergy), target, drawn.IsLocked);
        }
        if (spawner.Entity.CurrentCapacity <= 0)
            DestroyPerishedSpawner(spawner, box.Remains);
        Save();
    }

    private void SpawnFromChest(ItemController spawner, BoardItemChestSpawner chest, Coordinate target)
    {
        if (chest.TakeNextItem((int)spawner.Entity.CurrentCapacity) is { itemData: { } given } drawn)
        {
            if (given.CanBeThrownOntoBoard())
                ThrowSpawnedItem(spawner, given, target, drawn.IsLocked);
            else
                LogManager.LogWarningAlways("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        }
        FinishChestSpawn(spawner);
    }

    private BoardItemData ApplyEnergyMultiplier(BoardItemData data, int energy) =>
        EnergyMultiplierHandler.GetMultipliedItem(data, energy, BoardData, IsEventBoard);

    private void ThrowSpawnedItem(ItemController spawner, BoardItemData data, Coordinate cell, bool inJelly = false)
    {
        // An item's history knows a box by its set, and a spawner by the number under which it lies.
        var (source, arrival) =
            spawner.Data is BoardItemPerishableSpawner
                ? ($"{spawner.Data}", ItemOrigin.FromBox)
                : ($"{spawner.Entity}", ItemOrigin.FromSpawner);
        AddItem(ItemEntityFactory.Create(data.ToItemInfo().ToSavedItemInfo(), source, cell, inJelly), arrival, spawner.GetCell().Node);
        ReportAction(DraggableItem.BoardActionType.Spawn, spawner.Entity.BoardIndex, cell, data, spawner.Data);
    }

    private void FinishChestSpawn(ItemController chest)
    {
        if (chest.Entity.CurrentCapacity <= 0)
        {
            PlayVanishingEffect(VanishingEffects.FindChestEffect(chest.Data, BoardParticleData), chest.Node.WorldPosition);
            DestroyItem(chest);
        }
        Save();
    }

    private void DestroyPerishedSpawner(ItemController spawner, BoardItemData? replacement)
    {
        var entity = spawner.Entity;
        var effect = VanishingEffects.FindPerishableSpawnerEffect(spawner.Data, replacement == null, BoardData, BoardParticleData);
        PlayVanishingEffect(effect, spawner.Node.WorldPosition);
        DestroyItem(spawner);
        if (replacement == null)
            return;
        var left = ItemEntityFactory.Create(replacement.ToItemInfo(), $"{entity}", entity.BoardIndex);
        if (replacement is BoardItemProgressive)
            left.CurrentTaskIndex = entity.CurrentTaskIndex;
        AddItem(left, ItemOrigin.Remains);
    }

    private static void PlayVanishingEffect(string? effect, Vector2 position)
    {
        if (effect == null)
            return;
        Effects.Play(effect, position);
        SoundEffects.Play(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
