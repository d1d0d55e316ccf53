namespace RibbonRoom;

/// <summary>The saved state that items of all boards have in common.</summary>
public abstract class ItemEntityBase
{
    public Coordinate BoardIndex;
    public int Level;
    public int SetID;
    public bool IsJelly;
    public bool IsBubbled;
    public float CurrentCapacity;
    public long ChargingFinishAtTick;
    public ChestState ChestState;
    public SpawnerState SpawnerState;
    public int NoCapacityCounter;
    public bool IsBoxed;
    public int UnboxLevel;

    // These six properties are saved. All other values must be returned by methods, because further properties would be saved too.
    public int GetLevel => Level;
    public int GetSetID => SetID;
    public bool GetIsBubbled => IsBubbled;
    public float GetCurrentCapacity => CurrentCapacity;
    public long GetChargingFinishAtTick => ChargingFinishAtTick;
    public ChestState GetChestState => ChestState;

    public bool IsInJellyOrBubbleOrBox() => IsJelly || IsBubbled || IsBoxed;

    public bool IsInBubbleOrBox() => IsBubbled || IsBoxed;

    public bool IsInJellyOrBox() => IsJelly || IsBoxed;

    public bool IsInJellyButNotInBox() => IsJelly && !IsBoxed;

    public bool IsMovable() => !IsInJellyOrBox();

    public bool HasNeitherSetNorLevel() => Level < 1 && SetID < 1;

    public bool HasSameLevelAndSet(ItemEntityBase item) => Level == item.Level && SetID == item.SetID;

    public override string ToString() => $"{SetID}_{Level}";
}
