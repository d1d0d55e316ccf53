using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// A component on the same node as a trigger. It is notified when the trigger starts or stops overlapping other triggers.
/// </summary>
public interface IOverlapTriggerListener
{
    void OnTriggerEnter(OverlapTrigger other) { }

    /// <summary>Also called when one of the triggers is disabled or the other one is destroyed.</summary>
    void OnTriggerExit(OverlapTrigger other) { }
}

/// <summary>A box or circle that detects overlaps with other triggers. Boxes are never rotated.</summary>
public sealed class OverlapTrigger : Component
{
    private static readonly List<OverlapTrigger> Instances = [];
    private static readonly List<(Vector2 Center, Vector2 Half, float Radius)> TriggerShapes = [],
        TriggerShapesInPreviousCheck = [];

    private readonly List<OverlapTrigger> _enteredTriggers = [],
        _triggersOverlappingNow = [];

    private bool _areEnteredTriggersUpToDate;

    /// <summary>In the node's units. Null uses the size of the node.</summary>
    public Vector2? BoxSize { get; set; }

    /// <summary>If above 0, the shape is a circle.</summary>
    public float Radius { get; set; }
    public Vector2 Offset { get; set; }

    public Rect WorldBounds
    {
        get
        {
            var size = Radius > 0 ? new Vector2(2 * Radius) : BoxSize ?? Node.Size;
            return new Rect(Node.Rect.Center + Offset - size / 2, size).Transform(Node.LocalToWorldMatrix);
        }
    }

    private (Vector2 Center, Vector2 Half, float Radius) Shape
    {
        get
        {
            if (!IsActiveAndEnabled)
                return (new Vector2(float.NaN), default, 0);
            var bounds = WorldBounds;
            return Radius > 0 ? (bounds.Center, default, Radius * MathF.Abs(Node.WorldScale.X)) : (bounds.Center, bounds.Size / 2, 0);
        }
    }

    private bool NeedsOverlapCheck =>
        _enteredTriggers.Count > 0 || (IsActiveAndEnabled && Node.GetComponent<IOverlapTriggerListener>() is not null);

    public bool Contains(Vector2 worldPosition) => AreOverlapping(Shape, (worldPosition, default, 0));

    /// <summary>Checks overlaps now instead of at the next fixed update, for example for a dropped item.</summary>
    public void CheckOverlapsNow()
    {
        UpdateShapes();
        CheckOverlaps(Shape);
        // The trigger may move again before the next fixed update, so that update must check it again.
        _areEnteredTriggersUpToDate = false;
    }

    protected override void OnCreate()
    {
        Instances.Add(this);
        TriggerShapesInPreviousCheck.Clear();
    }

    internal static void CheckAllOverlaps()
    {
        var removedCount = Instances.RemoveAll(static trigger => trigger.IsDestroyed);
        if (removedCount > 0)
            TriggerShapesInPreviousCheck.Clear();
        if (!Instances.Exists(static trigger => trigger.NeedsOverlapCheck))
        {
            TriggerShapesInPreviousCheck.Clear();
            return;
        }
        var hasAnyShapeChanged = UpdateShapesAndDetectChange();
        for (var i = 0; i < TriggerShapes.Count; i++)
            Instances[i].CheckOverlapsIfShapesChanged(TriggerShapes[i], hasAnyShapeChanged);
    }

    private static bool UpdateShapesAndDetectChange()
    {
        UpdateShapes();
        if (AsBytes(TriggerShapes).SequenceEqual(AsBytes(TriggerShapesInPreviousCheck)))
            return false;
        TriggerShapesInPreviousCheck.Clear();
        TriggerShapesInPreviousCheck.AddRange(TriggerShapes);
        return true;
    }

    private void CheckOverlapsIfShapesChanged((Vector2, Vector2, float) shape, bool hasAnyShapeChanged)
    {
        var needsCheck = NeedsOverlapCheck;
        // A trigger that has already been checked is only checked again if any shape has changed.
        var canHaveNewOverlaps = hasAnyShapeChanged || !_areEnteredTriggersUpToDate;
        _areEnteredTriggersUpToDate = needsCheck;
        if (needsCheck && canHaveNewOverlaps)
            CheckOverlaps(shape);
    }

    private static ReadOnlySpan<byte> AsBytes(List<(Vector2, Vector2, float)> shapes) =>
        MemoryMarshal.AsBytes<(Vector2, Vector2, float)>(CollectionsMarshal.AsSpan(shapes));

    private static void UpdateShapes()
    {
        TriggerShapes.Clear();
        foreach (var trigger in Instances)
            TriggerShapes.Add(trigger.Shape);
    }

    // Compares two boxes with round edges. A circle is a box of size 0 with a radius.
    private static bool AreOverlapping(in (Vector2 Center, Vector2 Half, float Radius) a, in (Vector2 Center, Vector2 Half, float Radius) b)
    {
        var gap = Vector2.Abs(a.Center - b.Center) - a.Half - b.Half;
        var rim = a.Radius + b.Radius;
        return gap.X < rim && gap.Y < rim && (rim == 0 || Vector2.Max(gap, Vector2.Zero).LengthSquared() < rim * rim);
    }

    private void CheckOverlaps((Vector2, Vector2, float) shape)
    {
        if (IsDestroyed || Node.GetComponent<IOverlapTriggerListener>() is not { } listener)
            return;
        _triggersOverlappingNow.Clear();
        var shapes = CollectionsMarshal.AsSpan(TriggerShapes);
        for (var i = 0; i < shapes.Length; i++)
            if (AreOverlapping(shape, shapes[i]) && Instances[i].Node != Node)
                _triggersOverlappingNow.Add(Instances[i]);

        try
        {
            NotifyOfEndedOverlaps(listener);
            NotifyOfStartedOverlaps(listener);
        }
        catch (Exception failure)
        {
            _areEnteredTriggersUpToDate = false;
            Log.Exception(failure);
        }
    }

    private void NotifyOfEndedOverlaps(IOverlapTriggerListener listener)
    {
        for (var i = _enteredTriggers.Count - 1; i >= 0; i--)
        {
            // A listener may start another check, which can shorten this list during the loop.
            if (i >= _enteredTriggers.Count || _triggersOverlappingNow.Contains(_enteredTriggers[i]))
                continue;
            var other = _enteredTriggers[i];
            _enteredTriggers.RemoveAt(i);
            listener.OnTriggerExit(other);
        }
    }

    private void NotifyOfStartedOverlaps(IOverlapTriggerListener listener)
    {
        for (var i = 0; i < _triggersOverlappingNow.Count; i++)
        {
            var other = _triggersOverlappingNow[i];
            if (_enteredTriggers.Contains(other))
                continue;
            _enteredTriggers.Add(other);
            listener.OnTriggerEnter(other);
        }
    }
}
