namespace RibbonRoom;

/// <summary>
/// Searches the saved positions of any board. An item is accessible if it is not in jelly, a bubble or a box, and not under a cloud.
/// </summary>
public static class AccessibleItemFinder
{
    public static bool IsUnlockedAndEmpty(this BoardPositionEntity position) =>
        !position.Cell.IsLocked && position.Item is null or { Level: 0, SetID: 0 };

    public static ItemEntity? FindAccessibleItem(this BoardPositionEntity position) =>
        position.Cell.IsLocked || position.IsUnlockedAndEmpty() || position.Item!.IsInJellyOrBubbleOrBox() ? null : position.Item;

    public static List<BoardPositionEntity> FindPositionsOfAccessibleItem(this List<BoardPositionEntity> positions, ItemInfo itemInfo) =>
        positions.FindAll(position => position.FindAccessibleItem() is { } item && item.ToItemInfo() == itemInfo);

    /// <summary>Returns the first matching position for each goal that a task card shows. No item is used for two goals.</summary>
    public static List<BoardPositionEntity> FindPositionsOfRequiredItems(this List<BoardPositionEntity> positions, List<TaskGoal> goals)
    {
        List<BoardPositionEntity> matches = [];
        foreach (var goal in goals)
        {
            var candidates = positions.FindPositionsOfAccessibleItem(goal.ToSavedItem());
            var match = candidates.Find(candidate => !matches.Contains(candidate));
            if (match != null)
                matches.Add(match);
        }
        return matches;
    }
}
