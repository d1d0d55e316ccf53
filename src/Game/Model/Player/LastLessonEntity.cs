namespace RibbonRoom;

/// <summary>What the tutorial spoke of last, and where the player stood then.</summary>
public sealed class LastLessonEntity
{
    public int Topic;
    public long EndedAt;
    public int CustomersServed;
}
