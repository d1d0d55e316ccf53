namespace Engine;

/// <summary>Where the pointer is, in screen units from the lower left.</summary>
/// <param name="Position">Now.</param>
/// <param name="Delta">Since the last notice.</param>
/// <param name="PressPosition">Where the button went down.</param>
/// <param name="HitNode">What was on top there.</param>
public sealed record PointerEvent(Vector2 Position, Vector2 Delta, Vector2 PressPosition, Node? HitNode)
{
    public Vector2 WorldPosition => Camera.ScreenToWorld(Position);
}

/// <summary>A node with such a component catches the pointer in its rectangle. Notices go to the nearest handlers at or above what was hit.</summary>
public interface IPointerTarget;

public interface IClickHandler : IPointerTarget
{
    /// <summary>Pressed and released on it, with no more than a slip of the hand between.</summary>
    void OnClick(PointerEvent pointer);
}

public interface IPressHandler : IPointerTarget
{
    void OnPress(PointerEvent pointer);

    /// <summary>Also when somebody else's drag takes the pointer away.</summary>
    void OnRelease(PointerEvent pointer) { }
}

/// <summary>Beside a click handler: shows that the pointer rests on it.</summary>
public interface IHoverHandler
{
    bool ReactsToPress { get; }

    void OnHover(bool isOver);
}

public interface IDragHandler : IPointerTarget
{
    /// <summary>No hands the drag to the next handler above, as a list does with a sideways drag.</summary>
    bool CanDrag(PointerEvent pointer) => true;

    void OnBeginDrag(PointerEvent pointer);

    void OnDrag(PointerEvent pointer);

    void OnEndDrag(PointerEvent pointer);

    /// <summary>The window was put away in the middle of it. What would be dropped somewhere goes back instead.</summary>
    void OnCancelDrag(PointerEvent pointer) => OnEndDrag(pointer);
}

public interface IWheelHandler : IPointerTarget
{
    /// <summary>No hands the wheel to the next handler above, as a list does that has nowhere to go.</summary>
    bool CanUseWheel => true;

    /// <summary>Positive is away from the player.</summary>
    void OnWheel(float notches);
}

/// <summary>On <see cref="Pointer.SelectedNode"/>: hears of the press, or the other selection, that ends it.</summary>
public interface IDeselectHandler
{
    void OnDeselect(Node? hit);
}

public sealed partial class Node
{
    /// <summary>Catches the pointer although nothing here handles it, as a panel does.</summary>
    public bool BlocksPointer { get; set; }

    /// <summary>Makes a small thing easier to hit.</summary>
    public float HitPadding { get; set; }
}
