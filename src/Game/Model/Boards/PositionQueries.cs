namespace RibbonRoom;

/// <summary>
/// Questions about the saved places of any board. An active item is neither in jelly, a bubble or a box nor under a cloud.
/// </summary>
public static class PositionQueries
{
    public static bool IsFree(this BoardPositionEntity position) =>
        !position.Cell.IsLocked && position.Item is null or { Level: 0, SetID: 0 };

    public static ItemEntity? ActiveItem(this BoardPositionEntity position) =>
        position.Cell.IsLocked || position.IsFree() || position.Item!.IsInactiveItem() ? null : position.Item;

    public static int CountActive(this List<BoardPositionEntity> positions, ItemInfo kind)
    {
        int count = 0;
        foreach (var position in positions)
            if (position.ActiveItem() is { } item && item.ToItemInfo() == kind)
                count++;
        return count;
    }

    public static List<BoardPositionEntity> FindActive(this List<BoardPositionEntity> positions, ItemInfo kind) =>
        positions.FindAll(position => position.ActiveItem() is { } item && item.ToItemInfo() == kind);

    /// <summary>For each goal that a card shows, the first place that can meet it. No item serves two goals.</summary>
    public static List<BoardPositionEntity> MatchGoals(this List<BoardPositionEntity> positions, List<BoardTaskGoal> goals)
    {
        List<BoardPositionEntity> matches = [];
        foreach (var goal in goals)
            if (positions.FindActive(goal.AsHeld()).Except(matches).FirstOrDefault() is { } match)
                matches.Add(match);
        return matches;
    }
}
