namespace RibbonRoom;

/// <summary>How full a spawner is.</summary>
public enum SpawnerState
{
    NO_CAPACITY,
    SMALL_CAPACITY,
    BIG_CAPACITY,
    NON_INITIALIZED,
}

/// <summary>Whether a chest is waiting, opening or open.</summary>
public enum ChestState
{
    WAITING,
    CHARGING,
    CHARGED,
}

/// <summary>The number of items that a spawner has already given from the fixed list of a tutorial.</summary>
public class SpawnerTutorialProgress
{
    public int TutorialItemIndex;
    public bool IsTutorialActive;

    public SpawnerTutorialProgress() { }

    public SpawnerTutorialProgress(bool isTutorialActive) => IsTutorialActive = isTutorialActive;
}

/// <summary>The options of a pick box, saved so that reopening the popup does not pick new ones.</summary>
public class PickBoxOptionsEntity
{
    public List<WonItemEntity> RewardEntities = null!;

    public PickBoxOptionsEntity() { }

    public PickBoxOptionsEntity(List<WonItemEntity> rewardEntities) => RewardEntities = rewardEntities;
}
