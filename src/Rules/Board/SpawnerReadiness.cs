namespace RibbonRoom;

/// <summary>Whether a spawner can give an item, and what it waits for if it can't.</summary>
public enum SpawnerReadiness
{
    Ready,

    /// <summary>The spawner has no items, and recharges.</summary>
    Empty,

    /// <summary>The player has not yet started to unlock the chest.</summary>
    Locked,

    /// <summary>The chest will open when its time is over.</summary>
    Unlocking,
}

public static class SpawnerRules
{
    /// <summary>
    /// Returns null if the item is not a spawner. Task support chests don't count as spawners, because they never have to wait.
    /// </summary>
    public static SpawnerReadiness? FindReadiness(BoardItemData data, ItemEntityBase item) =>
        data switch
        {
            RechargingSpawnerBoardItem when item.SpawnerState == SpawnerState.NO_CAPACITY => SpawnerReadiness.Empty,
            ChestBoardItem when item.ChestState == ChestState.WAITING => SpawnerReadiness.Locked,
            ChestBoardItem when item.ChestState == ChestState.CHARGING => SpawnerReadiness.Unlocking,
            RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem => SpawnerReadiness.Ready,
            _ => null,
        };
}
