namespace RibbonRoom;

/// <summary>Allows only one drag at a time and ends it when the pointer is released.</summary>
public partial class ActiveDragTracker : Component
{
    private static ItemPointerInput? _draggedItem;

    public static void TrackDrag(ItemPointerInput draggableItem)
    {
        EndActiveDrag();
        _draggedItem = draggableItem;
    }

    public static void UntrackDrag(ItemPointerInput draggableItem)
    {
        if (_draggedItem == draggableItem)
            _draggedItem = null;
    }

    public static void EndActiveDrag()
    {
        var dragged = _draggedItem;
        _draggedItem = null;
        if (dragged.IsAlive())
            dragged!.EndDrag();
    }

    public static void UntrackActiveDrag() => _draggedItem = null;

    protected override void LateUpdate()
    {
        if (!Pointer.IsDown)
            EndActiveDrag();
    }
}
