using System.Runtime.InteropServices;

namespace Engine;

/// <summary>On a node with a trigger: hears what that trigger touches, and what it leaves.</summary>
public interface ITriggerListener
{
    void OnTriggerEnter(OverlapTrigger other) { }

    /// <summary>Also when either one is switched off or the other is destroyed.</summary>
    void OnTriggerExit(OverlapTrigger other) { }
}

/// <summary>An upright box or a circle that notices overlaps. There are no forces.</summary>
public sealed class OverlapTrigger : Component
{
    private static readonly List<OverlapTrigger> Instances = [];
    private static readonly List<(Vector2 Centre, Vector2 Half, float Radius)> Shapes = [],
        PreviousShapes = [];

    private readonly List<OverlapTrigger> _overlapping = [],
        _foundOverlaps = [];

    private bool _hasChecked;

    /// <summary>In the node's units; none takes the node's rectangle.</summary>
    public Vector2? BoxSize { get; set; }

    /// <summary>Above 0 it is a circle.</summary>
    public float Radius { get; set; }
    public Vector2 Offset { get; set; }

    public Rect WorldBounds
    {
        get
        {
            var size = Radius > 0 ? new Vector2(2 * Radius) : BoxSize ?? Node.Size;
            return new Rect(Node.Rect.Center + Offset - size / 2, size).Transform(Node.ToWorldMatrix);
        }
    }

    private (Vector2 Centre, Vector2 Half, float Radius) Shape
    {
        get
        {
            if (!IsRunning)
                return (new Vector2(float.NaN), default, 0);
            var bounds = WorldBounds;
            return Radius > 0 ? (bounds.Center, default, Radius * MathF.Abs(Node.WorldScale.X)) : (bounds.Center, bounds.Size / 2, 0);
        }
    }

    private bool NeedsCheck => _overlapping.Count > 0 || (IsRunning && Node.GetComponent<ITriggerListener>() is not null);

    public bool Contains(Vector2 world) => AreOverlapping(Shape, (world, default, 0));

    /// <summary>Looks now instead of at the next fixed step: a drop must not judge by where the item was.</summary>
    public void CheckOverlapsNow()
    {
        UpdateShapes();
        CheckOverlaps(Shape);
        // It may move again before the next step.
        _hasChecked = false;
    }

    protected override void OnCreate()
    {
        Instances.Add(this);
        PreviousShapes.Clear();
    }

    internal static void CheckAll()
    {
        var removedCount = Instances.RemoveAll(static trigger => trigger.IsDestroyed);
        if (removedCount > 0)
            PreviousShapes.Clear();
        if (!Instances.Exists(static trigger => trigger.NeedsCheck))
        {
            PreviousShapes.Clear();
            return;
        }
        UpdateShapes();
        // Most of the time nothing moves, and who has looked would find the same again.
        var isStill = AsBytes(Shapes).SequenceEqual(AsBytes(PreviousShapes));
        if (!isStill)
        {
            PreviousShapes.Clear();
            PreviousShapes.AddRange(Shapes);
        }
        for (var i = 0; i < Shapes.Count; i++)
        {
            var trigger = Instances[i];
            if (!trigger.NeedsCheck)
            {
                trigger._hasChecked = false;
                continue;
            }
            if (isStill && trigger._hasChecked)
                continue;
            trigger._hasChecked = true;
            trigger.CheckOverlaps(Shapes[i]);
        }
    }

    private static ReadOnlySpan<byte> AsBytes(List<(Vector2, Vector2, float)> shapes) =>
        MemoryMarshal.AsBytes<(Vector2, Vector2, float)>(CollectionsMarshal.AsSpan(shapes));

    private static void UpdateShapes()
    {
        Shapes.Clear();
        foreach (var trigger in Instances)
            Shapes.Add(trigger.Shape);
    }

    // Both kinds are a box with a rim: a circle is a box of no size.
    private static bool AreOverlapping(in (Vector2 Centre, Vector2 Half, float Radius) a, in (Vector2 Centre, Vector2 Half, float Radius) b)
    {
        var gap = Vector2.Abs(a.Centre - b.Centre) - a.Half - b.Half;
        var rim = a.Radius + b.Radius;
        return gap.X < rim && gap.Y < rim && (rim == 0 || Vector2.Max(gap, Vector2.Zero).LengthSquared() < rim * rim);
    }

    private void CheckOverlaps((Vector2, Vector2, float) shape)
    {
        if (IsDestroyed || Node.GetComponent<ITriggerListener>() is not { } listener)
            return;
        _foundOverlaps.Clear();
        var shapes = CollectionsMarshal.AsSpan(Shapes);
        for (var i = 0; i < shapes.Length; i++)
            if (AreOverlapping(shape, shapes[i]) && Instances[i].Node != Node)
                _foundOverlaps.Add(Instances[i]);

        try
        {
            NotifyOfExits(listener);
            NotifyOfEntries(listener);
        }
        catch (Exception failure)
        {
            _hasChecked = false;
            Log.Exception(failure);
        }
    }

    private void NotifyOfExits(ITriggerListener listener)
    {
        for (var i = _overlapping.Count - 1; i >= 0; i--)
        {
            // A listener can start another check, which may shorten the list.
            if (i >= _overlapping.Count || _foundOverlaps.Contains(_overlapping[i]))
                continue;
            var other = _overlapping[i];
            _overlapping.RemoveAt(i);
            listener.OnTriggerExit(other);
        }
    }

    private void NotifyOfEntries(ITriggerListener listener)
    {
        for (var i = 0; i < _foundOverlaps.Count; i++)
        {
            var other = _foundOverlaps[i];
            if (_overlapping.Contains(other))
                continue;
            _overlapping.Add(other);
            listener.OnTriggerEnter(other);
        }
    }
}
