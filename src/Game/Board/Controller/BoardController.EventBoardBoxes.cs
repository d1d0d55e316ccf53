namespace RibbonRoom;

// Opens the boxes on an event board, after a merge beside them or when the event reaches their level.
public partial class BoardController
{
    private const float SecondsBeforeOpeningBoxes = 2;

    /// <summary>Returns the boxes next to a merge that can be opened at the event's current level.</summary>
    public List<ItemController> GetOpenableNeighborBoxes(Coordinate targetCoordinate) =>
        [.. GetOpenableBoxes().Where(item => (item.Entity.BoardIndex - targetCoordinate).GetSquaredMagnitude() == 1)];

    public List<ItemController> GetBoxesUnlockedByEventLevel() => [.. GetOpenableBoxes().Where(item => item.Entity.UnboxLevel != 0)];

    private IEnumerable<ItemController> GetOpenableBoxes() =>
        EventEntity is { } boardEvent ? Items.Where(item => item.Entity.IsBoxed && item.Entity.UnboxLevel <= boardEvent.Step) : [];

    private async Task OpenBoxesUnlockedByEventLevel(bool withAnimation = true)
    {
        var boxes = GetBoxesUnlockedByEventLevel();
        if (boxes.Count == 0)
            return;
        using var automaticActionBlock = InputBlocker.BlockAutomaticActions();
        if (withAnimation)
            await Async.Delay(SecondsBeforeOpeningBoxes, DestroyToken);
        foreach (var box in boxes)
        {
            box.Unbox(withAnimation);
            if (withAnimation)
                await Async.WaitForNextFrame(DestroyToken);
        }
        EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: true);
    }

    private void OpenNeighborBoxes(Coordinate mergeCell)
    {
        foreach (var box in GetOpenableNeighborBoxes(mergeCell))
            box.Unbox(withAnimation: true);
    }
}
