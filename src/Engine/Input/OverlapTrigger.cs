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
    private static readonly List<OverlapTrigger> All = [];
    private static readonly List<(Vector2 Centre, Vector2 Half, float Radius)> Shapes = [],
        ShapesBefore = [];

    private readonly List<OverlapTrigger> _touching = [],
        _found = [];

    private bool _hasLooked;

    /// <summary>In the node's units; none takes the node's rectangle.</summary>
    public Vector2? Box { get; set; }

    /// <summary>Above 0 it is a circle.</summary>
    public float Radius { get; set; }
    public Vector2 Offset { get; set; }

    public Rect WorldBounds
    {
        get
        {
            var size = Radius > 0 ? new Vector2(2 * Radius) : Box ?? Node.Size;
            return new Rect(Node.Rect.Center + Offset - size / 2, size).Transformed(Node.ToWorldMatrix);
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

    private bool Listens => _touching.Count > 0 || (IsRunning && Node.Get<ITriggerListener>() is not null);

    public bool Contains(Vector2 world) => Overlap(Shape, (world, default, 0));

    /// <summary>Looks now instead of at the next fixed step: a drop must not judge by where the item was.</summary>
    public void CheckNow()
    {
        Measure();
        Check(Shape);
        // It may move again before the next step.
        _hasLooked = false;
    }

    protected override void OnCreate()
    {
        All.Add(this);
        ShapesBefore.Clear();
    }

    internal static void Step()
    {
        if (All.RemoveAll(static trigger => trigger.IsDestroyed) > 0)
            ShapesBefore.Clear();
        if (!All.Exists(static trigger => trigger.Listens))
        {
            ShapesBefore.Clear();
            return;
        }
        Measure();
        // Most of the time nothing moves, and who has looked would find the same again.
        var isStill = AsBytes(Shapes).SequenceEqual(AsBytes(ShapesBefore));
        if (!isStill)
        {
            ShapesBefore.Clear();
            ShapesBefore.AddRange(Shapes);
        }
        for (var i = 0; i < Shapes.Count; i++)
        {
            var trigger = All[i];
            if (!trigger.Listens)
                trigger._hasLooked = false;
            else if (!isStill || !trigger._hasLooked)
            {
                trigger._hasLooked = true;
                trigger.Check(Shapes[i]);
            }
        }
    }

    private static ReadOnlySpan<byte> AsBytes(List<(Vector2, Vector2, float)> shapes) =>
        MemoryMarshal.AsBytes<(Vector2, Vector2, float)>(CollectionsMarshal.AsSpan(shapes));

    private static void Measure()
    {
        Shapes.Clear();
        foreach (var trigger in All)
            Shapes.Add(trigger.Shape);
    }

    // Both kinds are a box with a rim: a circle is a box of no size.
    private static bool Overlap(in (Vector2 Centre, Vector2 Half, float Radius) a, in (Vector2 Centre, Vector2 Half, float Radius) b)
    {
        var gap = Vector2.Abs(a.Centre - b.Centre) - a.Half - b.Half;
        var rim = a.Radius + b.Radius;
        return gap.X < rim && gap.Y < rim && (rim == 0 || Vector2.Max(gap, Vector2.Zero).LengthSquared() < rim * rim);
    }

    private void Check((Vector2, Vector2, float) shape)
    {
        if (IsDestroyed || Node.Get<ITriggerListener>() is not { } listener)
            return;
        _found.Clear();
        var shapes = CollectionsMarshal.AsSpan(Shapes);
        for (var i = 0; i < shapes.Length; i++)
            if (Overlap(shape, shapes[i]) && All[i].Node != Node)
                _found.Add(All[i]);

        try
        {
            for (var i = _touching.Count - 1; i >= 0; i--)
            {
                if (i >= _touching.Count || _found.Contains(_touching[i]))
                    continue;
                var left = _touching[i];
                _touching.RemoveAt(i);
                listener.OnTriggerExit(left);
            }
            for (var i = 0; i < _found.Count; i++)
            {
                if (_touching.Contains(_found[i]))
                    continue;
                _touching.Add(_found[i]);
                listener.OnTriggerEnter(_found[i]);
            }
        }
        catch (Exception failure)
        {
            _hasLooked = false;
            Log.Exception(failure);
        }
    }
}
