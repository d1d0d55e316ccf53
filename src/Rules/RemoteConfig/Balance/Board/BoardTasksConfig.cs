namespace RibbonRoom;

/// <summary>The designed board tasks, and the settings for the short tasks that are generated between them.</summary>
public partial class BoardTasksConfig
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
    public DesignedTaskData BoardTaskData = new();
    public List<TaskItemConfig> ItemValueList = [];

    /// <summary>An item that a short task may ask for, and its value in coins.</summary>
    public class TaskItemConfig
    {
        [RequiredContent("tasks may ask for the item before players can make it")]
        public int UnlockLevel;
        public int SetID;
        public int Level;

        [RequiredContent("tasks give no coins for the item")]
        public int CoinVal;
    }
}
