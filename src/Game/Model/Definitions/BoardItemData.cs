namespace RibbonRoom;

/// <summary>The definition of one kind of item. Shared by all items of the kind; it knows the kind's rules and keeps no state.</summary>
public abstract partial class BoardItemData
{
    public string Name = "";

    /// <summary>Lies on the jelly that holds the item.</summary>
    public Sprite? LockItem;

    /// <summary>That picture lies lower than the view has it.</summary>
    public bool IsLockDouble;

    /// <summary>The name of <see cref="Image"/> in the art folder.</summary>
    [ContentReference(ContentReferenceKind.Picture)]
    public string Picture = "";
    public int SetID;
    public int Level;
    public int FeatureID;
    public float OptionalGoalImageScale;

    /// <summary>Found when first shown: most kinds are never seen in a run.</summary>
    public Sprite Image
    {
        get => field ??= Sprite.Get(Picture);
        set;
    }

    /// <summary>Where a progress text lies on its item.</summary>
    public struct ProgressTextData
    {
        public Vector2 position;
        public float rotation;
        public Vector2 rectSize;
        public Vector2 scale;
    }

    /// <summary>In milliseconds; -1 for a kind that never charges.</summary>
    public virtual int GetChargeTimeMs() => -1;

    public virtual bool IsCardAlbumItem() => false;

    public virtual bool IsMergeable(ItemEntityBase item, ItemEntityBase other) => IsMergeable(item);

    public virtual bool IsMergeable(ItemEntityBase item) => true;

    public virtual bool PreventsStoringInInventory(ItemEntityBase item) => false;

    public virtual bool IsSpawnableFromRewardArea() => true;

    public virtual bool CanBeThrownOntoBoard() => true;

    public virtual bool IsDraggable() => true;

    public virtual bool IsClickable() => true;

    public virtual bool ShowsBadgeAtMaxLevel() => true;

    /// <summary>The name of the kind in the balance: default set and level.</summary>
    public string GetBalanceKey() => $"{ItemChainManager.GetDefaultSetIDFromArchivedID(SetID)}_{Level}";

    public bool BelongsToDailyChallenge() => FeatureIDs.IsDailyChallenge(FeatureID);

    public bool BelongsToBoardWeek() => FeatureIDs.IsBoardWeek(FeatureID);

    public bool BelongsToMainBoard() => FeatureID != 0 && !BelongsToBoardWeek();

    public bool CanSpawn() => IsSpawnerExceptChest() || this is BoardItemChestSpawner;

    public bool IsSpawnerExceptChest() => IsNormalAutoOrPerishableSpawner() || this is BoardItemPickBox;

    public bool IsNormalAutoOrPerishableSpawner() => this is BoardItemSpawnerData or BoardItemPerishableSpawner;

    public bool KeepsRemainingTimeInInventory() => this is BoardItemSpawnerData or BoardItemChestSpawner;

    public bool IsCollectableOrSpawner() =>
        KeepsRemainingTimeInInventory() || this is BoardItemCollectable or BoardItemProgressive or BoardItemChargeable;

    public bool IsAutoSpawner() => this is BoardItemAutoSpawner;

    /// <summary>Whether the item spawns, or merges up to one that does.</summary>
    public bool IsPartOfSpawnerSet() => CanSpawn() || FindTopItemOfSet()?.CanSpawn() == true;

    public bool IsPartOfSpawnerSetExceptChest() => IsSpawnerExceptChest() || FindTopItemOfSet()?.IsSpawnerExceptChest() == true;

    public override string ToString() => $"{SetID}_{Level}";

    private BoardItemData? FindTopItemOfSet() => CurrentGame.MainBoardData.GetExactItemSet(SetID)?.Items.LastOrDefault();
}
