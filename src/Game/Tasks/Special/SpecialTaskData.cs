namespace RibbonRoom;

/// <summary>One story chapter as it is authored.</summary>
public partial class SpecialTaskData
{
    /// <summary>Who began with this version or a later one sees the first chapter in its other pictures.</summary>
    public const string FirstVersionWithNewTask1Images = "4.1.0";

    public int ID;
    public int ItemSet;
    public int SpawnerSet;
    public List<BoardTaskGoal> BoardTaskGoals = [];
    public SpecialTaskDataUI UI = new();
}

/// <summary>The pictures of a chapter, by name.</summary>
public class SpecialTaskDataUI
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string CharAnimationData = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string GoalImage = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string RewardImage = "";

    /// <summary>The first chapter's other pictures: of its goal, and one for each level of its items.</summary>
    public string GoalImageTask1Override = "";
    public List<string> ItemImagesTask1Override = [];
}
