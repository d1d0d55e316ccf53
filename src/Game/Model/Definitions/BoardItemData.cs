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
    public virtual int GetTimeRequiredToExitCharging() => -1;

    public virtual bool IsCardCollectionItem() => false;

    public virtual bool IsMergeable(ItemEntityBase item, ItemEntityBase other) => IsMergeable(item);

    public virtual bool IsMergeable(ItemEntityBase item) => true;

    public virtual bool PreventStoreToInventory(ItemEntityBase item) => false;

    public virtual bool IsSpawnableFromRewardArea() => true;

    public virtual bool CanThrownIntoBoard() => true;

    public virtual bool IsDraggable() => true;

    public virtual bool IsClickable() => true;

    public virtual bool OpenBadgeAtMaxLevel() => true;

    /// <summary>The name of the kind in the balance: default set and level.</summary>
    public string GetStringValue() => $"{ItemChainManager.GetDefaultSetIDFromArchivedID(SetID)}_{Level}";

    public bool IsDailyChallengeFeature() => FeatureIDs.IsDailyChallenge(FeatureID);

    public bool IsBoardEventFeature() => FeatureIDs.IsBoardEvent(FeatureID);

    public bool IsDefaultBoardFeature() => FeatureID != 0 && !IsBoardEventFeature();

    public bool CanSpawn() => CanSpawnWithoutChest() || this is BoardItemChestSpawner;

    public bool CanSpawnWithoutChest() => IsNormalAutoPerishableSpawner() || this is BoardItemPickBox;

    public bool IsNormalAutoPerishableSpawner() => this is BoardItemSpawnerData or BoardItemPerishableSpawner;

    public bool StoreInventoryRemainingTime() => this is BoardItemSpawnerData or BoardItemChestSpawner;

    public bool IsCollectableOrSpawner() =>
        StoreInventoryRemainingTime() || this is BoardItemCollectable or BoardItemProgressive or BoardItemChargeable;

    public bool IsAutoSpawner() => this is BoardItemAutoSpawner;

    /// <summary>Whether the item spawns, or merges up to one that does.</summary>
    public bool IsSpawnerPart() => CanSpawn() || TopOfSet()?.CanSpawn() == true;

    public bool IsSpawnerPartWithoutChest() => CanSpawnWithoutChest() || TopOfSet()?.CanSpawnWithoutChest() == true;

    public override string ToString() => $"{SetID}_{Level}";

    private BoardItemData? TopOfSet() => CurrentGame.MainBoard.GetExactItemSet(SetID)?.Items.LastOrDefault();
}
