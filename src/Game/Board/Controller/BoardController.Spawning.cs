namespace RibbonRoom;

// What comes out of spawners and chests. The item has paid and chosen a free cell before it asks.
public partial class BoardController
    : IEventReceiver<BoardEvent.SpawnerSpawn>,
        IEventReceiver<BoardEvent.PerishableSpawnerSpawn>,
        IEventReceiver<BoardEvent.ChestSpawnerSpawn>,
        IEventReceiver<BoardEvent.TaskSupportChestSpawnerSpawn>
{
    public void OnEvent(BoardEvent.SpawnerSpawn e)
    {
        if ((e.DefaultSpawnerData ?? e.AutoSpawnerData) is not { } spawner)
            return;
        var scripted = !IsEventBoard && e.Spawner.Entity.IsInTutorialState();
        var drawn = scripted ? spawner.GetTutorialItem(e.Spawner.Entity, ActiveIndex) : spawner.GetRandomItem();
        if (drawn?.itemData is not { } data)
            return;
        if (!scripted)
            data = Multiplied(data, e.EnergyConsumeAmount);
        TeachFirstJelly(e.Spawner.Entity, data, scripted);
        SkipKnownSportsBag(e.Spawner.Entity);
        BoardEntity.CountSpawnInSession(e.EnergyConsumeAmount, GetBoardType());
        Throw(e.Spawner, data, e.TargetPosition, drawn.IsLocked);
        Save();
    }

    public void OnEvent(BoardEvent.PerishableSpawnerSpawn e)
    {
        var spawner = e.PerishableSpawnerData;
        var drawn = spawner.GetNextItem((int)e.Spawner.Entity.CurrentCapacity);
        if (drawn?.itemData != null)
        {
            var data = Multiplied(drawn.itemData, e.EnergyConsumeAmount);
            BoardEntity.CountSpawnInSession(e.EnergyConsumeAmount, GetBoardType());
            Throw(e.Spawner, data, e.TargetPosition, drawn.IsLocked);
        }
        if (e.Spawner.Entity.CurrentCapacity <= 0)
            Perish(e.Spawner, spawner.GetConfigAdaptor().GetPerishedSpawn());
        Save();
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
                Throw(spawner, data, cell, drawn.IsLocked);
        spawner.StartClickLoop();
        spawner.ChangeCurrentCapacity(-cells.Count, "autospawner spawn", saveBoard: true);
        return true;
    }

    public void OnEvent(BoardEvent.ChestSpawnerSpawn e)
    {
        var chest = e.ChestSpawnerData;
        var drawn = ChestSettings.Of(chest).NonProbabilistic
            ? chest.GetNonProbabilisticItem((int)e.Spawner.Entity.CurrentCapacity)
            : chest.GetRandomItem();
        if (drawn?.itemData is { } data)
        {
            if (data.CanThrownIntoBoard())
                Throw(e.Spawner, data, e.TargetPosition, drawn.IsLocked);
            else
                LogManager.LogWarningAll("BoardController ChestSpawnerSpawn Item Can NOT Thrown Into Board Area!");
        }
        FinishChestSpawn(e.Spawner);
    }

    public void OnEvent(BoardEvent.TaskSupportChestSpawnerSpawn e)
    {
        var drawn = Features.TaskSupportChestHandler!.Calculate(e.TaskSupportChest);
        if (BoardData.GetExactItemData(drawn) is { } data && data.CanThrownIntoBoard())
            Throw(e.Spawner, data, e.TargetPosition);
        FinishChestSpawn(e.Spawner);
    }

    private BoardItemData Multiplied(BoardItemData data, int energy) =>
        EnergyMultiplierHandler.GetIncreasedItemData(data, energy, BoardData, IsEventBoard);

    private void Throw(ItemController spawner, BoardItemData data, Coordinate cell, bool inJelly = false)
    {
        // An item's history knows a box by its set, and a spawner by the number under which it lies.
        var (source, arrival) =
            spawner.Data is BoardItemPerishableSpawner ? ($"{spawner.Data}", Arrival.FromBox) : ($"{spawner.Entity}", Arrival.FromSpawner);
        Bring(ItemEntityFactory.Make(data.ToItemInfo().AsHeld(), source, cell, inJelly), arrival, spawner.GetCell().Node);
        ReportAction(Movable.BoardActionType.Spawn, spawner.Entity.BoardIndex, cell, data, spawner.Data);
    }

    /// <summary>The save comes after the empty chest has gone: a chest saved empty would be full again at the next start.</summary>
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
        Bring(left, Arrival.Remains);
    }

    private static void PlayVanishing(string? effect, Vector2 position)
    {
        if (effect == null)
            return;
        Effects.Play(effect, position);
        SoundRaiser.Raise(SoundController.Sounds.PerishableSpawnerDestroy);
    }
}
