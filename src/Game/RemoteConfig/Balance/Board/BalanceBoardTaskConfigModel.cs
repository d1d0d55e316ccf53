namespace RibbonRoom;

/// <summary>The designed list of board tasks, and the rules of the short tasks made up between them.</summary>
public partial class BalanceBoardTaskConfigModel
{
    [JsonProperty("DynamicTaskMinLevel")]
    public int ShortTaskMinLevel;

    [JsonProperty("DailyDynamicTaskLimit")]
    public int DailyShortTaskLimit;

    [JsonProperty("SessionDynamicTaskLimit")]
    public int SessionShortTaskLimit;

    [JsonProperty("ConcurrentDynamicTaskLimit")]
    public int ConcurrentShortTaskLimit;
    public int CoinMin;
    public int CoinMax;

    [JsonProperty("DynamicTaskIntervalSeconds")]
    public int ShortTaskIntervalSeconds;
    public bool LoopLevelConditionActive;
    public BoardTaskData BoardTaskData = new();
    public List<BalanceBoardTaskItemModel> ItemValueList = [];

    /// <summary>An item that a short task may ask for, and the coins it is worth.</summary>
    public class BalanceBoardTaskItemModel
    {
        [RequiredContent("it may be asked for before anybody can make it")]
        public int UnlockLevel;
        public int SetID;
        public int Level;

        [RequiredContent("it pays nothing")]
        public int CoinVal;
    }
}
