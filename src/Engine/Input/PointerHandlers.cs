namespace Engine;

/// <summary>The state of the pointer, in screen units from the lower left.</summary>
/// <param name="Delta">The movement since the last event.</param>
/// <param name="PressPosition">The position at which the current press started.</param>
/// <param name="HitNode">The topmost node at the press position.</param>
public sealed record PointerEvent(Vector2 Position, Vector2 Delta, Vector2 PressPosition, Node? HitNode)
{
    public Vector2 WorldPosition => Camera.ScreenToWorld(Position);
}

/// <summary>
/// A component that lets its node receive pointer events anywhere in its rectangle. An event goes to the nearest handler on the node that
/// was hit or on its ancestors.
/// </summary>
public interface IPointerTarget;

public interface IClickHandler : IPointerTarget
{
    /// <summary>Called after a press and release on the node with almost no movement in between.</summary>
    void OnClick(PointerEvent pointer);
}

public interface IPressHandler : IPointerTarget
{
    void OnPress(PointerEvent pointer);

    /// <summary>Called when the press ends, also if it ends because another node starts a drag.</summary>
    void OnRelease(PointerEvent pointer) { }
}

/// <summary>A component that reacts while the pointer is over its node. The node also needs a click handler.</summary>
public interface IHoverHandler
{
    bool CanBeHovered { get; }

    void OnHover(bool isHovered);
}

public interface IDragHandler : IPointerTarget
{
    /// <summary>Returns false to pass the drag to the nearest ancestor that handles drags.</summary>
    bool CanDrag(PointerEvent pointer) => true;

    void OnBeginDrag(PointerEvent pointer);

    void OnDrag(PointerEvent pointer);

    void OnEndDrag(PointerEvent pointer);

    /// <summary>
    /// Called when the window loses the pointer during a drag. A dragged item returns to its place instead of being dropped.
    /// </summary>
    void OnCancelDrag(PointerEvent pointer) => OnEndDrag(pointer);
}

public interface IWheelHandler : IPointerTarget
{
    /// <summary>False to pass wheel movements to the nearest ancestor that handles them.</summary>
    bool CanScroll => true;

    /// <summary>
    /// Called when the mouse wheel is turned. <paramref name="notches"/> is positive if it is turned forwards, away from the player.
    /// </summary>
    void OnWheel(float notches);
}

/// <summary>
/// A component on <see cref="Pointer.SelectedNode"/> that is notified when a press or another selection ends the selection.
/// </summary>
public interface IDeselectHandler
{
    void OnDeselect(Node? pressedNode);
}

public sealed partial class Node
{
    /// <summary>True if the node blocks the pointer for everything behind it although it has no handler.</summary>
    public bool BlocksPointer { get; set; }

    /// <summary>The width of an area around the node that also catches the pointer.</summary>
    public float HitPadding { get; set; }
}
