namespace RibbonRoom;

/// <summary>
/// The boxes of an event board. A box opens when the player merges items beside it. A box with a level opens automatically when the event
/// reaches this level, and not before.
/// </summary>
public sealed class EventBoardBoxes(ISavedBoard save, BoardData board)
{
    /// <returns>The items whose boxes have opened.</returns>
    public List<ItemEntity> OpenBoxesBeside(BoardPositionEntity merged) =>
        OpenBoxes(GetItemsInOpenableBoxes().FindAll(item => (item.BoardIndex - merged.Index).GetSquaredMagnitude() == 1));

    /// <summary>True if there are boxes that open without a merge, because the event has reached their level.</summary>
    public bool HasBoxesUnlockedByEventLevel() => GetItemsUnlockedByEventLevel().Count > 0;

    /// <inheritdoc cref="OpenBoxesBeside"/>
    public List<ItemEntity> OpenBoxesUnlockedByEventLevel() => OpenBoxes(GetItemsUnlockedByEventLevel());

    private static List<ItemEntity> OpenBoxes(List<ItemEntity> items)
    {
        foreach (var item in items)
            item.IsBoxed = false;
        return items;
    }

    private List<ItemEntity> GetItemsUnlockedByEventLevel() => GetItemsInOpenableBoxes().FindAll(item => item.UnboxLevel != 0);

    private List<ItemEntity> GetItemsInOpenableBoxes()
    {
        if (!board.IsEventBoard())
            return [];
        var items = save.Positions.Select(position => position.Item).OfType<ItemEntity>();
        return [.. items.Where(item => item.IsBoxed && item.UnboxLevel <= save.Level)];
    }
}
