using System.Diagnostics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// What is about to appear gets its pixels here first: pictures are made on other cores, texts are painted a few in each frame. So nothing
/// moves in jerks because something else appears. Where no window shows the game, nobody waits.
/// </summary>
public static class PixelPreloader
{
    private const double PaintingMilliseconds = 3;

    private static readonly List<Entrance> Entrances = [];

    /// <summary>There is a window.</summary>
    internal static bool IsOpen { get; set; }

    internal static bool IsBusy => Entrances.Count > 0;

    /// <summary>Something was built in this frame, which has had enough to do: what it changes can be drawn in the next.</summary>
    internal static bool HasNews { get; private set; }

    /// <summary>Over when a node that is not to be seen yet can be drawn without a delay.</summary>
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
        HasNews = false;
        foreach (var entrance in Entrances)
        {
            if (!entrance.HasRested)
            {
                HasNews = entrance.HasRested = true;
                continue;
            }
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

    /// <summary>Also what is still faded out or scaled to nothing, as it is to come soon. What is switched off may never come.</summary>
    private static void Begin(Entrance entrance, in Matrix3x2 toPixels, float pixelsPerScreenUnit)
    {
        var (nodes, makers) = (new List<Node>(), new List<(Sprite, Action)>());
        Collect(entrance.Node, nodes);
        var shrunk = nodes.FindAll(static node => node.Scale == Vector2.Zero);
        shrunk.ForEach(static node => node.Scale = Vector2.One);
        foreach (var node in nodes)
        foreach (var visual in node.Components.OfType<Visual>())
        {
            var matrix = Renderer.ToPixels(node, toPixels);
            if (!Renderer.IsInView(visual, Camera.CurrentView, matrix))
                continue;
            var state = new DrawState(1, matrix.LargestScale(), pixelsPerScreenUnit);
            if (visual is Label label)
                entrance.Texts.Enqueue((label, state));
            else
                makers.AddRange(visual.PixelMakers(state));
        }
        shrunk.ForEach(static node => node.Scale = Vector2.Zero);
        entrance.Pictures = Sprite.MakeAside(makers);
    }

    private static void Collect(Node node, List<Node> nodes)
    {
        nodes.Add(node);
        foreach (var child in node.Children)
            if (child.Active)
                Collect(child, nodes);
    }

    private sealed class Entrance(Node node) : TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)
    {
        public Node Node => node;
        public Queue<(Label Label, DrawState State)> Texts { get; } = [];
        public Task? Pictures { get; set; }
        public bool HasRested { get; set; }
    }
}
