namespace RibbonRoom;

/// <summary>A special task, which is one chapter of the story, as defined in the content.</summary>
public partial class SpecialTaskData
{
    /// <summary>Players who installed this version or a newer one see alternative pictures in the first special task.</summary>
    public const string MinInstallVersionForNewImages = "4.1.0";

    public int ID;
    public int ItemSet;
    public int SpawnerSet;
    public List<TaskGoal> BoardTaskGoals = [];
    public SpecialTaskPictures UI = new();
}

public class SpecialTaskPictures
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string CharAnimationData = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string GoalImage = "";

    [ContentReference(ContentReferenceKind.Picture)]
    public string RewardImage = "";

    /// <summary>The alternative pictures for the first special task: one for its goal, and one for each level of its items.</summary>
    public string GoalImageTask1Override = "";
    public List<string> ItemImagesTask1Override = [];
}
