/*
 * Turns pointer events on an item into calls on its controller. MoveStatus and
 * GetInteractionStatus together decide whether a drag may start or end and whether a tap counts as
 * allowed. A drag runs from OnBeginDrag through OnDrag to DragEnded, which also serves cancelled
 * drags. Meanwhile the trigger callbacks keep the list of overlapped colliders that the two touch
 * queries search.
 */
namespace RibbonRoom;

/// <summary>The touch of a board item: it follows the finger, knows what lies under it, and turns taps into events.</summary>
public sealed class DraggableItem : Component, IDragHandler, IClickHandler, IHoverHandler, ITriggerListener
{
    public enum Status
    {
        DEFAULT,
        DRAGGING,
        LOCKED,
    }

    public enum InteractionStatus
    {
        ACTIVE,
        CLICKABLE,
        NONCLICKABLE,
        TUTORIAL_CLICKABLE,
        TUTORIAL_NONCLICKABLE,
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

    private readonly List<OverlapTrigger> _currentColliders = [];
    private bool _dragEnded;

    /// <summary>
    /// Starts as LOCKED, so the item cannot be dragged until SetStatus is called.
    /// </summary>
    public Status MoveStatus { get; private set; } = Status.LOCKED;

    public InteractionStatus GetInteractionStatus { get; private set; }

    bool IHoverHandler.AnswersPress =>
        MoveStatus != Status.LOCKED && GetInteractionStatus is InteractionStatus.ACTIVE or InteractionStatus.TUTORIAL_CLICKABLE;

    private bool IsAllowedToDrag =>
        MoveStatus != Status.LOCKED && GetInteractionStatus == InteractionStatus.ACTIVE && Node.Active && item.Data.IsDraggable();

    public void SetStatus(Status status) => MoveStatus = status;

    public void SetInteractionStatus(InteractionStatus interactionStatus)
    {
        // Must run before the new status is stored: DragEnded needs the status to be still ACTIVE,
        // or it returns without calling DragStopped.
        CancelDragBeforeChangingInteractionStatus(interactionStatus);
        GetInteractionStatus = interactionStatus;
    }

    public void CancelDragBeforeChangingInteractionStatus(InteractionStatus interactionStatus)
    {
        // Only an active item can be let go of: any other would stay in the air, and deaf to taps.
        if (MoveStatus == Status.DRAGGING && interactionStatus != InteractionStatus.ACTIVE)
            DragEnded();
    }

    public void OnBeginDrag(PointerEvent pointer)
    {
        ItemMovableInputManager.OnBeginDrag(this);
        // Reset even if the drag is then refused, so each new gesture can report its own end.
        _dragEnded = false;
        if (!IsAllowedToDrag)
            return;
        SetStatus(Status.DRAGGING);
        item.DragStarted();
    }

    public void OnDrag(PointerEvent pointer)
    {
        // A refused drag never reaches DRAGGING, so its later movements leave the item in place.
        if (!Node.Active || MoveStatus != Status.DRAGGING)
            return;
        Node.WorldPosition = pointer.WorldPosition;
        item.DragContinues();
    }

    public void OnEndDrag(PointerEvent pointer) => DragEnded();

    public void OnCancelDrag(PointerEvent pointer)
    {
        // The controller hears of the cancellation first, and DragEnded then runs the usual
        // ending, including DragStopped if dragging is still allowed.
        if (MoveStatus == Status.DRAGGING)
            item.CancelDrag();
        DragEnded();
    }

    /// <summary>The item hears of the end once, however often it is asked for.</summary>
    public void DragEnded()
    {
        // The input manager is told on each call, even when the guard below stops the rest.
        ItemMovableInputManager.OnDragEnded(this);
        if (_dragEnded)
            return;
        _dragEnded = true;
        if (!IsAllowedToDrag)
            return;
        // Set before DragStopped, so the controller already sees an item at rest and can change
        // the status again.
        SetStatus(Status.DEFAULT);
        item.DragStopped();
    }

    void IHoverHandler.OnHover(bool isOver) => Node.SqueezeTo(isOver ? HoverScale : 1, HoverSeconds);

    public void OnClick(PointerEvent pointer)
    {
        // A press that turned into a drag must not also count as a tap.
        if (MoveStatus == Status.DRAGGING || !item.Data.IsClickable())
            return;
        // Taps on locked or non-clickable items are still passed on, with false, so the controller
        // can respond to them.
        item.Tapped(
            MoveStatus != Status.LOCKED && GetInteractionStatus is InteractionStatus.ACTIVE or InteractionStatus.TUTORIAL_CLICKABLE
        );
    }

    public void OnTriggerEnter(OverlapTrigger other)
    {
        // Keeps a collider from being listed twice, since OnTriggerExit removes only one entry.
        if (!_currentColliders.Contains(other))
            _currentColliders.Add(other);
    }

    public void OnTriggerExit(OverlapTrigger other) => _currentColliders.Remove(other);

    /// <summary>The first one met wins a tie.</summary>
    public T? GetNearestTouched<T>()
        where T : class =>
        _currentColliders
            .Where(other => other.Node.Get<T>() is not null)
            .MinBy(other => Vector2.DistanceSquared(other.Node.WorldPosition, Node.WorldPosition))
            ?.Node.Get<T>();

    /// <summary>What lies under the item, in the order in which it was met.</summary>
    public List<T> GetTouched<T>()
        where T : class => [.. _currentColliders.Select(other => other.Node.Get<T>()).OfType<T>()];
}
