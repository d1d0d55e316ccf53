/*
 * Holds the dragged item in one slot per game. TrackDrag ends the previous drag before it stores a
 * new one, and LateUpdate ends the stored drag once the pointer is up.
 */
namespace RibbonRoom;

/// <summary>Allows only one drag at a time and ends it when the pointer is released.</summary>
public partial class ActiveDragTracker : Component
{
    private static readonly PerGame<ItemPointerInput?> DraggedItem = new(static () => null);

    public static void TrackDrag(ItemPointerInput draggableItem)
    {
        EndActiveDrag();
        DraggedItem.Value = draggableItem;
    }

    public static void UntrackDrag(ItemPointerInput draggableItem)
    {
        // An item whose drag was already replaced must not clear the slot of its successor.
        if (DraggedItem.Value == draggableItem)
            DraggedItem.Value = null;
    }

    public static void EndActiveDragIf(Predicate<ItemControllerBase> mustEnd)
    {
        if (DraggedItem.Value is { IsDestroyed: false } dragged && mustEnd(dragged.item))
            EndActiveDrag();
    }

    public static void EndActiveDrag()
    {
        var dragged = DraggedItem.Value;
        // The slot is emptied before EndDrag runs, so a nested call to EndActiveDrag finds nothing
        // to end a second time.
        DraggedItem.Value = null;
        if (dragged.IsAlive())
            dragged!.EndDrag();
    }

    protected override void LateUpdate()
    {
        if (!Pointer.IsDown)
            EndActiveDrag();
    }
}
