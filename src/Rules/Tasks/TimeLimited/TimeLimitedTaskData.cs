namespace RibbonRoom;

/// <summary>The content of timed tasks, and access to their remote config.</summary>
public partial class TimeLimitedTaskData
{
    /// <summary>The item sets that can be preferred when tasks are picked at random.</summary>
    [ContentReference(ContentReferenceKind.ItemSet)]
    public int[] CalculatedItemSets = [];
    public TimeLimitedTaskDataUI? TimeLimitedTaskDataUI;

    public static TimeLimitedTaskData Load() => JsonUtils.DeserializeContentFile<TimeLimitedTaskData>("tasks/timed") ?? new();
}

/// <summary>The figure of the timed task's customer. The rest of the card's appearance is defined in its view.</summary>
public class TimeLimitedTaskDataUI
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string CharAnimationData = "";
}
