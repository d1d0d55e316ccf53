namespace RibbonRoom.Tasks;

/// <summary>One story chapter as it is authored.</summary>
public partial class SpecialTaskData
{
    public int ID;
    public int ItemSet;
    public int SpawnerSet;
    public List<BoardTaskGoal> BoardTaskGoals = [];
    public SpecialTaskDataUI UI = new();
}

/// <summary>The pictures of a chapter, by name.</summary>
public class SpecialTaskDataUI
{
    public string CharAnimationData = "";
    public string GoalImage = "";
    public string RewardImage = "";
}
