namespace RibbonRoom;

/// <summary>What is authored about timed tasks, and the way to their live configuration.</summary>
public partial class TimeLimitedTaskData
{
    /// <summary>The item sets that a random pick weighs.</summary>
    [ContentReference(ContentReferenceKind.ItemSet)]
    public int[] CalculatedItemSets = [];
    public TimeLimitedTaskDataUI? TimeLimitedTaskDataUI;

    public static TimeLimitedTaskData Load() => JsonUtils.LoadFromFile<TimeLimitedTaskData>("tasks/timed") ?? new();
}

/// <summary>The customer who is in a hurry; the rest of the look is the card's view.</summary>
public class TimeLimitedTaskDataUI
{
    [ContentReference(ContentReferenceKind.Picture)]
    public string CharAnimationData = "";
}
