/*
 * Holds plain data about one tutorial, with EndedAt marked as a saved date.
 */
namespace RibbonRoom;

public sealed class LatestTutorialEntity
{
    public int Topic;

    [SavedTime(SavedTimeKind.Date)]
    public long EndedAt;
    public int CustomersServed;
}
