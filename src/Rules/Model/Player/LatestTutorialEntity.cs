namespace RibbonRoom;

public sealed class LatestTutorialEntity
{
    public int Topic;
    public long EndedAt;
    public int CustomersServed;
}
