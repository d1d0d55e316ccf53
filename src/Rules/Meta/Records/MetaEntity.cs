namespace RibbonRoom;

/// <summary>The saved progress of the makeover, and the player's purchase history.</summary>
public partial class MetaEntity
{
    public int MetaLevel;
    public bool WaitingNewCharacter;
    public List<CompletedPurchaseEntity> PurchasedItemEntities = [];
    public List<CompletedMakeoverTaskEntity> CompletedMetaTaskItemEntities = [];
    public List<CompletedMakeoverTaskEntity> LastActiveTaskItems = [];
    public ShopEntity? ShopEntity;

    /// <summary>The rewards of the current makeover's tasks, saved when the first of them was granted.</summary>
    public List<MakeoverTaskRewardConfig>? BegunRewards;

    public MetaEntity() { }

    /// <summary>
    /// Creates the data of a new player. The unused parameter distinguishes this constructor from the one for the JSON reader.
    /// </summary>
    public MetaEntity(BoardData? boardData)
    {
        MetaLevel = 1;
        ShopEntity = new ShopEntity(1);
    }

    public void SetCurrentCharacterLevel(int newLevel)
    {
        MetaLevel = newLevel;
        EventBus<HomeScreenEvents.CurrentCharacterChanged>.Raise(new(newLevel));
        EventRaiser.RequestPlayerDataSave();
    }

    public void ResetMakeoverProgress()
    {
        MetaLevel = 1;
        WaitingNewCharacter = false;
        CompletedMetaTaskItemEntities = [];
        LastActiveTaskItems = [];
    }
}
