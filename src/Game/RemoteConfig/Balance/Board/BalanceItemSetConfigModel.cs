namespace RibbonRoom;

/// <summary>Board-wide switches, and which item sets may appear in bubbles.</summary>
public class BalanceItemSetConfigModel : RemoteConfig<BalanceItemSetConfigModel>
{
    protected override string ConfigName => "default_item_set_config";

    public bool SpawnersUseBigCapacity;
    public bool AutoSpawnersUseAltLogic;
    public bool UseVariantItemDictionary;
    public List<BalanceItemSetModel> BalanceSetList = [];

    /// <summary>From when one set appears in bubbles, and with which prices.</summary>
    public class BalanceItemSetModel
    {
        [ContentReference(ContentReferenceKind.ItemSet)]
        public int SetID;
        public int MinLevelForBubble;
        public int MinTaskForBubble;
        public int BubbleGroupId;
    }
}
