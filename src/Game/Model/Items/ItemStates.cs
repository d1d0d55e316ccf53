namespace RibbonRoom;

/// <summary>How full a spawner is.</summary>
public enum SpawnerState
{
    NO_CAPACITY,
    SMALL_CAPACITY,
    BIG_CAPACITY,
    NON_INITIALIZED,
}

/// <summary>How far a chest is on its way to being open.</summary>
public enum ChestState
{
    WAITING,
    CHARGING,
    CHARGED,
}

/// <summary>How many of its scripted items a spawner has handed out in a lesson.</summary>
public class TutorialState
{
    public int TutorialItemIndex;
    public bool IsTutorialActive;

    public TutorialState() { }

    public TutorialState(bool isTutorialActive) => IsTutorialActive = isTutorialActive;
}

/// <summary>The choices of a pick box, kept so that closing the popup does not draw new ones.</summary>
public class PickBoxSelectedEntity
{
    public List<RewardEntity> RewardEntities = null!;

    public PickBoxSelectedEntity() { }

    public PickBoxSelectedEntity(List<RewardEntity> rewardEntities) => RewardEntities = rewardEntities;
}
