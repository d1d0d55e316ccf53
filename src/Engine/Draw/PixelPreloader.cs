using System.Diagnostics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Prepares the pictures and texts of nodes before they appear, so that animations do not stutter. Without a window nothing is prepared.
/// </summary>
public static class PixelPreloader
{
    private const double MaxPaintMillisecondsPerFrame = 3;

    private static readonly PerGame<List<PreloadRequest>> PendingRequests = new(static () => []);
    private static readonly PerGame<bool> IsNextFramePostponed = new(static () => false);

    internal static bool IsGameWindowOpen { get; set; }

    internal static bool HasPendingRequests => PendingRequests.Value.Count > 0;

    /// <summary>
    /// True if the window must not draw this frame, because <see cref="PreloadNode"/> was called during the frame and creating the node has
    /// already taken long.
    /// </summary>
    internal static bool IsDrawingPostponed => IsNextFramePostponed.Value;

    /// <summary>Prepares a node that is not visible yet. The task completes when the node can be drawn without a delay.</summary>
    public static Task PreloadNode(Node node)
    {
        if (!IsGameWindowOpen)
            return Task.CompletedTask;
        App.RestoreSynchronizationContext();
        var request = new PreloadRequest(node);
        PendingRequests.Value.Add(request);
        return request.Task;
    }

    /// <summary>Continues the pending requests. A window calls this in each frame.</summary>
    internal static void ContinuePendingRequests(in Matrix3x2 worldToPixels, float pixelsPerScreenUnit)
    {
        var start = Stopwatch.GetTimestamp();
        IsNextFramePostponed.Value = false;
        foreach (var request in PendingRequests.Value)
        {
            if (request.WasMadeInThisFrame)
            {
                request.WasMadeInThisFrame = false;
                // Creating the node has already taken long, so this frame is not drawn.
                IsNextFramePostponed.Value = true;
                continue;
            }
            if (request.PictureRasterTask is null)
                StartRequest(request, worldToPixels, pixelsPerScreenUnit);
            PaintLabelsUntilTimeout(request.LabelsToPaint, start);
            if (request is { LabelsToPaint.Count: 0, PictureRasterTask.IsCompleted: true })
                request.SetResult();
        }
        PendingRequests.Value.RemoveAll(static request => request.Task.IsCompleted);
    }

    private static void PaintLabelsUntilTimeout(Queue<(Label Label, DrawState State)> labels, long startTimestamp)
    {
        while (labels.Count > 0 && Stopwatch.GetElapsedTime(startTimestamp).TotalMilliseconds < MaxPaintMillisecondsPerFrame)
        {
            var (label, state) = labels.Dequeue();
            if (label.IsAlive())
                label.PreloadTextImage(state);
        }
    }

    /// <summary>Prepares all active visuals, including those that are transparent or scaled to 0, because they will appear soon.</summary>
    private static void StartRequest(PreloadRequest request, in Matrix3x2 worldToPixels, float pixelsPerScreenUnit)
    {
        var nodes = new List<Node>();
        CollectActiveNodes(request.Node, nodes);
        // Nodes that are scaled to 0 get their full size while their visuals are measured.
        var hiddenNodes = nodes.FindAll(static node => node.Scale == Vector2.Zero);
        hiddenNodes.ForEach(static node => node.Scale = Vector2.One);
        var rasterJobs = QueueLabelsAndGetRasterJobs(request.LabelsToPaint, nodes, worldToPixels, pixelsPerScreenUnit);
        hiddenNodes.ForEach(static node => node.Scale = Vector2.Zero);
        request.PictureRasterTask = Sprite.RunRasterJobsInBackground(rasterJobs);
    }

    private static List<(Sprite, Action)> QueueLabelsAndGetRasterJobs(
        Queue<(Label, DrawState)> labelsToPaint,
        List<Node> nodes,
        in Matrix3x2 worldToPixels,
        float pixelsPerScreenUnit
    )
    {
        var rasterJobs = new List<(Sprite, Action)>();
        foreach (var node in nodes)
        foreach (var visual in node.Components.OfType<Visual>())
        {
            var matrix = Renderer.GetMatrixToPixels(node, worldToPixels);
            if (!Renderer.IsInView(visual, Camera.CurrentVisibleArea, matrix))
                continue;
            var state = new DrawState(GroupAlpha: 1, matrix.GetLargestAxisScale(), pixelsPerScreenUnit);
            if (visual is Label label)
                labelsToPaint.Enqueue((label, state));
            else
                rasterJobs.AddRange(visual.GetRasterJobs(state));
        }
        return rasterJobs;
    }

    private static void CollectActiveNodes(Node node, List<Node> nodes)
    {
        nodes.Add(node);
        foreach (var child in node.Children)
            if (child.Active)
                CollectActiveNodes(child, nodes);
    }

    private sealed class PreloadRequest(Node node) : TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously)
    {
        public Node Node => node;
        public Queue<(Label Label, DrawState State)> LabelsToPaint { get; } = [];
        public Task? PictureRasterTask { get; set; }
        public bool WasMadeInThisFrame { get; set; } = true;
    }
}
