namespace RibbonRoom;

// What comes out of spawners and chests. The item has paid and chosen a free cell before it asks.
public partial class BoardController
{
    /// <summary>Throws what a tapped item gives to a free cell.</summary>
    /// <param name="paid">The energy, which may raise the level of what comes.</param>
    public void Spawn(ItemController spawner, Coordinate target, int paid)
    {
        // While the spawner is still there: this may use it up.
        EventBus<BoardEvent.Spawning>.Raise(new(spawner));
        switch (spawner.Data)
        {
            case BoardItemSpawnerData data:
                SpawnFromSpawner(spawner, data, target, paid);
                break;
            case BoardItemPerishableSpawner box:
                SpawnFromBox(spawner, box, target, paid);
                break;
            case BoardItemChestSpawner chest:
                SpawnFromChest(spawner, chest, target);
                break;
            case BoardItemTaskSupportChest chest:
                if (BoardData.GetExactItemData(TaskSupportChestHandler.Current!.Calculate(chest)) is { } help && help.CanThrownIntoBoard())
                    ThrowNew(spawner, help, target);
                FinishChestSpawn(spawner);
                break;
        }
    }

    /// <summary>Lets an auto spawner drop what it holds on the free cells around it.</summary>
    /// <returns>Whether there was room.</returns>
    public bool SpawnAround(ItemController spawner, BoardItemAutoSpawner spawnerData)
    {
        var count = (int)MathF.Ceiling(spawner.Entity.CurrentCapacity);
        var cells = GetAvailableNeighborCellPositions(spawner.Entity.BoardIndex).Take(count).ToList();
        if (cells.Count == 0)
            return false;
        foreach (var cell in cells)
            if (spawnerData.GetRandomItem() is { itemData: { } data } drawn)
                ThrowNew(spawner, data, cell, drawn.IsLocked);
        spawner.StartClickLoop();
        spawner.ChangeCurrentCapacity(-cells.Count, "autospawner spawn");
        return true;
    }

    private void SpawnFromSpawner(ItemController spawner, BoardItemSpawnerData data, Coordinate target, int paid)
    {
        var scripted = !IsEventBoard && spawner.Entity.IsInTutorialState();
        var drawn = scripted ? data.GetTutorialItem(spawner.Entity, ActiveIndex) : data.GetRandomItem();
        if (drawn?.itemData is not { } given)
            return;
        if (!scripted)
            given = Multiplied(given, paid);
        SkipKnownSportsBag(spawner.Entity);
        BoardEntity.CountSpawnInSession(paid, GetBoardType());
        ThrowNew(spawner, given, target, drawn.IsLocked);
        Save();
    }

    private void SpawnFromBox(ItemController spawner, BoardItemPerishableSpawner box, Coordinate target, int paid)
    {
        if (box.GetNextItem((int)spawner.Entity.CurrentCapacity, spawner.Entity.Contents) is { itemData: { } given } drawn)
        {
            BoardEntity.CountSpawnInSession(paid, GetBoardType());
            ThrowNew(spawner, Multiplied(given, paid), target, drawn.IsLocked);
        }
        if (spawner.Entity.CurrentCapacity <= 0)
            Perish(spawner, box.Remains);
        Save();
    }

    private void SpawnFromChest(ItemController spawner, BoardItemChestSpawner chest, Coordinate target)
    {
        if (chest.GetNextItem((int)spawner.Entity.CurrentCapacity) is { itemData: { } given } drawn)
        {
            if (given.CanThrownIntoBoard())
                ThrowNew(spawner, given, target, drawn.IsLocked);
            else
                LogManager.LogWarningToAll("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        }
        FinishChestSpawn(spawner);
    }

    private BoardItemData Multiplied(BoardItemData data, int energy) =>
        EnergyMultiplierHandler.GetIncreasedItemData(data, energy, BoardData, IsEventBoard);

    private void ThrowNew(ItemController spawner, BoardItemData data, Coordinate cell, bool inJelly = false)
    {
        // An item's history knows a box by its set, and a spawner by the number under which it lies.
        var (source, arrival) =
            spawner.Data is BoardItemPerishableSpawner ? ($"{spawner.Data}", ItemOrigin.FromBox) : ($"{spawner.Entity}", ItemOrigin.FromSpawner);
        Bring(ItemEntityFactory.Make(data.ToItemInfo().AsHeld(), source, cell, inJelly), arrival, spawner.GetCell().Node);
        ReportAction(DraggableItem.BoardActionType.Spawn, spawner.Entity.BoardIndex, cell, data, spawner.Data);
    }

    private void FinishChestSpawn(ItemController chest)
    {
        if (chest.Entity.CurrentCapacity <= 0)
        {
            PlayVanishing(VanishingEffects.OfChest(chest.Data, BoardParticleData), chest.Node.WorldPosition);
            DestroyItem(chest);
        }
        Save();
    }

    private void Perish(ItemController spawner, BoardItemData? remains)
    {
        var entity = spawner.Entity;
        var effect = VanishingEffects.OfPerishable(spawner.Data, remains == null, BoardData, BoardParticleData);
        PlayVanishing(effect, spawner.Node.WorldPosition);
        DestroyItem(spawner);
        if (remains == null)
            return;
        var left = ItemEntityFactory.Make(remains.ToItemInfo(), $"{entity}", entity.BoardIndex);
        if (remains is BoardItemProgressive)
            left.CurrentTaskIndex = entity.CurrentTaskIndex;
        Bring(left, ItemOrigin.Remains);
    }

    private static void PlayVanishing(string? effect, Vector2 position)
    {
        if (effect == null)
            return;
        Effects.Play(effect, position);
        SoundRaiser.Raise(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
