namespace RibbonRoom;

/// <summary>
/// Handles the pointer input of a board item: moves the item, finds the components under it and raises events for clicks.
/// </summary>
public sealed class ItemPointerInput : Component, IDragHandler, IClickHandler, IHoverHandler, IOverlapTriggerListener
{
    public enum DragStatus
    {
        DEFAULT,
        DRAGGING,
        LOCKED,
    }

    public enum BoardActionType
    {
        Dezov,
        Spawn,
        Drag,
        Swap,
        AutoSwap,
        Claim,
        Task,
    }

    public ItemControllerBase item = null!;

    private const float HoverScale = 1.07f,
        HoverSeconds = 0.12f;

    private readonly List<OverlapTrigger> _overlapTriggersUnderItem = [];
    private bool _isDragEnded;

    public DragStatus CurrentDragStatus { get; private set; } = DragStatus.LOCKED;

    bool IHoverHandler.CanBeHovered => IsInputUnlocked;

    private bool IsInputUnlocked => CurrentDragStatus != DragStatus.LOCKED && item.AllowedInput >= AllowedItemInput.Use;

    private bool CanDrag =>
        CurrentDragStatus != DragStatus.LOCKED && item.AllowedInput == AllowedItemInput.Drag && Node.Active && item.Data.IsDraggable();

    public void SetDragStatus(DragStatus status) => CurrentDragStatus = status;

    public void OnBeginDrag(PointerEvent pointer)
    {
        ActiveDragTracker.TrackDrag(this);
        _isDragEnded = false;
        if (!CanDrag)
            return;
        SetDragStatus(DragStatus.DRAGGING);
        item.Drag.Start();
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!Node.Active || CurrentDragStatus != DragStatus.DRAGGING)
            return;
        Node.WorldPosition = pointer.WorldPosition;
        item.Drag.Update();
    }

    public void OnEndDrag(PointerEvent pointer) => EndDrag();

    public void OnCancelDrag(PointerEvent pointer)
    {
        if (CurrentDragStatus == DragStatus.DRAGGING)
            item.Drag.Cancel();
        EndDrag();
    }

    /// <summary>Ends the drag. Further calls for the same drag are ignored.</summary>
    public void EndDrag()
    {
        ActiveDragTracker.UntrackDrag(this);
        if (_isDragEnded)
            return;
        _isDragEnded = true;
        if (!CanDrag)
            return;
        SetDragStatus(DragStatus.DEFAULT);
        item.Drag.Drop();
    }

    void IHoverHandler.OnHover(bool isOver) => Node.AnimatePressScale(isOver ? HoverScale : 1, HoverSeconds);

    public void OnClick(PointerEvent pointer)
    {
        if (CurrentDragStatus == DragStatus.DRAGGING || !item.Data.IsClickable())
            return;
        item.OnTapped(IsInputUnlocked);
    }

    public void OnTriggerEnter(OverlapTrigger other)
    {
        if (!_overlapTriggersUnderItem.Contains(other))
            _overlapTriggersUnderItem.Add(other);
    }

    public void OnTriggerExit(OverlapTrigger other) => _overlapTriggersUnderItem.Remove(other);

    /// <summary>
    /// Returns the nearest component of this type under the dragged item. If two are equally near, returns the one that the item touched
    /// first.
    /// </summary>
    public T? FindNearestComponentUnderItem<T>()
        where T : class =>
        _overlapTriggersUnderItem
            .Where(other => other.Node.GetComponent<T>() is not null)
            .MinBy(other => Vector2.DistanceSquared(other.Node.WorldPosition, Node.WorldPosition))
            ?.Node.GetComponent<T>();

    /// <summary>Returns all components of this type under the dragged item, in the order in which the item touched them.</summary>
    public List<T> GetComponentsUnderItem<T>()
        where T : class => [.. _overlapTriggersUnderItem.Select(other => other.Node.GetComponent<T>()).OfType<T>()];
}
