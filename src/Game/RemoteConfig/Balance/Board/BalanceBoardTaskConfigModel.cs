namespace RibbonRoom;

/// <summary>The designed list of board tasks, and the rules of the small extra tasks made up between them.</summary>
public partial class BalanceBoardTaskConfigModel
{
    public int DynamicTaskMinLevel;
    public int DailyDynamicTaskLimit;
    public int SessionDynamicTaskLimit;
    public int ConcurrentDynamicTaskLimit;
    public int CoinMin;
    public int CoinMax;
    public int DynamicTaskIntervalSeconds;
    public bool LoopLevelConditionActive;
    public BoardTaskData BoardTaskData = new();
    public List<BalanceBoardTaskItemModel> ItemValueList = [];

    /// <summary>An item that an extra task may ask for, and the coins it is worth.</summary>
    public class BalanceBoardTaskItemModel
    {
        public int UnlockLevel;
        public int SetID;
        public int Level;
        public int CoinVal;
    }
}
