namespace RibbonRoom;

/// <summary>Keeps one drag at a time, and sees to it that no drag outlives the touch that made it.</summary>
public partial class ItemMovableInputManager : Component
{
    private static DraggableItem? _lastDraggedItem;

    public static void OnBeginDrag(DraggableItem movable)
    {
        HandleLastDraggedItem();
        _lastDraggedItem = movable;
    }

    public static void OnDragEnded(DraggableItem movable)
    {
        if (_lastDraggedItem == movable)
            _lastDraggedItem = null;
    }

    public static void HandleLastDraggedItem()
    {
        var dragged = _lastDraggedItem;
        _lastDraggedItem = null;
        if (dragged.IsAlive())
            dragged!.DragEnded();
    }

    public static void ResetStatus() => _lastDraggedItem = null;

    protected override void LateUpdate()
    {
        if (!Pointer.IsDown)
            HandleLastDraggedItem();
    }
}
