using System.Diagnostics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What is about to appear gets its pixels here first: pictures are made on other cores, texts are painted a few in each frame. So nothing
/// moves in jerks because something else appears. Where no window shows the game, nobody waits.
/// </summary>
public static class Backstage
{
    private const double PaintingMilliseconds = 3;

    private static readonly DrawOrder Order = new();
    private static readonly List<Entrance> Entrances = [];

    /// <summary>There is a window.</summary>
    internal static bool IsOpen { get; set; }

    /// <summary>Over when a node, which may still be scaled to nothing, can be drawn without a delay.</summary>
    public static Task Prepare(Node node)
    {
        if (!IsOpen)
            return Task.CompletedTask;
        App.ClaimThread();
        var entrance = new Entrance(node);
        Entrances.Add(entrance);
        return entrance.Task;
    }

    /// <summary>Called in each frame of a window.</summary>
    internal static void Work(in Matrix3x2 toPixels, float pixelsPerScreenUnit)
    {
        var start = Stopwatch.GetTimestamp();
        foreach (var entrance in Entrances)
        {
            if (entrance.Pictures is null)
                Begin(entrance, toPixels, pixelsPerScreenUnit);
            while (entrance.Texts.Count > 0 && Stopwatch.GetElapsedTime(start).TotalMilliseconds < PaintingMilliseconds)
            {
                var (label, state) = entrance.Texts.Dequeue();
                if (label.IsAlive())
                    label.PaintFor(state);
            }
            if (entrance is { Texts.Count: 0, Pictures.IsCompleted: true })
                entrance.SetResult();
        }
        Entrances.RemoveAll(static entrance => entrance.Task.IsCompleted);
    }

    internal static void Reset() => Entrances.Clear();

    private static void Begin(Entrance entrance, in Matrix3x2 toPixels, float pixelsPerScreenUnit)
    {
        var (node, makers) = (entrance.Node, new List<(Sprite, Action)>());
        var scale = node.Scale;
        if (scale == Vector2.Zero)
            node.Scale = Vector2.One;
        foreach (ref readonly var entry in Order.Collect(node, forPointer: false))
        {
            var matrix = Renderer.ToPixels(entry.Node, toPixels);
            if (!Renderer.IsInView(entry, Camera.CurrentView, matrix))
                continue;
            var state = new DrawState(entry.Alpha, matrix.LargestScale(), pixelsPerScreenUnit);
            if (entry.Visual is Label label)
                entrance.Texts.Enqueue((label, state));
            else
                makers.AddRange(entry.Visual!.PixelMakers(state));
        }
        node.Scale = scale;
        entrance.Pictures = Sprite.MakeAside(makers);
    }

    private sealed class Entrance(Node node) : TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)
    {
        public Node Node => node;
        public Queue<(Label Label, DrawState State)> Texts { get; } = [];
        public Task? Pictures { get; set; }
    }
}
