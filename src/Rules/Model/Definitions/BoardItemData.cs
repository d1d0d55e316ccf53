namespace RibbonRoom;

/// <summary>The definition of one kind of item. All items of this kind share this object, so it contains no state.</summary>
public abstract partial class BoardItemData
{
    public string Name = "";

    /// <summary>The sprite on top of the jelly while the item is stuck in it.</summary>
    public Sprite? LockItem;

    /// <summary>True if the sprite of <see cref="LockItem"/> lies lower than usual.</summary>
    public bool IsLockDouble;

    /// <summary>The name of <see cref="Image"/> in the art folder.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Picture = "";
    public int SetID;
    public int Level;
    public int FeatureID;

    /// <summary>The board that defines the item. The items of features belong to the main board.</summary>
    internal BoardData Board
    {
        get => field ?? CurrentGame.MainBoardData;
        set;
    }
    public float OptionalGoalImageScale;

    /// <summary>The item's picture, which is loaded when it is first shown.</summary>
    public Sprite Image
    {
        get => field ??= Sprite.Get(Picture);
        set;
    }

    /// <summary>The position and rotation of the text that shows an item's progress.</summary>
    public struct ChargeProgressTextLayout
    {
        public Vector2 position;
        public float rotation;
        public Vector2 rectSize;
        public Vector2 scale;
    }

    /// <summary>Returns the time in milliseconds that the item needs to charge, or -1 if it never charges.</summary>
    public virtual int GetChargeTimeMs() => -1;

    public virtual bool IsCardAlbumItem() => false;

    public virtual bool IsMergeable(ItemEntityBase item, ItemEntityBase other) => IsMergeable(item);

    public virtual bool IsMergeable(ItemEntityBase item) => true;

    public virtual bool PreventsStoringInInventory(ItemEntityBase item) => false;

    public virtual bool CanMoveFromRewardsAreaToBoard() => true;

    public virtual bool CanBeSpawnedOntoBoard() => true;

    public virtual bool IsDraggable() => true;

    public virtual bool IsClickable() => true;

    public virtual bool ShowsMaxLevelBadge() => true;

    /// <summary>Returns the item's key in the config: its set ID in the first version, and its level.</summary>
    public string GetItemConfigKey() => $"{ItemChainManager.GetSetIdInFirstChainVersion(SetID)}_{Level}";

    public bool BelongsToDailyChallenge() => FeatureIDs.IsDailyChallenge(FeatureID);

    public bool BelongsToBoardWeek() => FeatureIDs.IsBoardWeek(FeatureID);

    public bool BelongsToMainBoard() => FeatureID != 0 && !BelongsToBoardWeek();

    public bool CanSpawnItems() => IsNonChestSpawner() || this is ChestBoardItem;

    public bool IsNonChestSpawner() => IsRechargingOrPerishableSpawner() || this is PickBoxBoardItem;

    public bool IsRechargingOrPerishableSpawner() => this is RechargingSpawnerBoardItem or PerishableSpawnerBoardItem;

    public bool PausesChargingInInventory() => this is RechargingSpawnerBoardItem or ChestBoardItem;

    public bool IsCollectableOrSpawner() =>
        PausesChargingInInventory() || this is CollectableBoardItem or MachineBoardItem or ChargeableBoardItem;

    public bool IsAutoSpawner() => this is AutoSpawnerBoardItem;

    /// <summary>True if the item is a spawner, or can be merged into one.</summary>
    public bool BelongsToSpawnerItemSet() => CanSpawnItems() || FindMaxLevelItemOfSet()?.CanSpawnItems() == true;

    public bool IsNonChestSpawnerOrPartOfOne() => IsNonChestSpawner() || FindMaxLevelItemOfSet()?.IsNonChestSpawner() == true;

    public override string ToString() => $"{SetID}_{Level}";

    private BoardItemData? FindMaxLevelItemOfSet() => CurrentGame.MainBoardData.GetItemSet(SetID)?.Items.LastOrDefault();
}
