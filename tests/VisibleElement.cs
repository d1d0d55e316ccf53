using System.Text.RegularExpressions;

namespace Tests;

/// <summary>One picture, text or figure on the screen.</summary>
/// <param name="Name">The end of the node's path.</param>
/// <param name="Contents">The text or the name of the picture, with its color and opacity.</param>
/// <param name="ProgressBarFraction">The visible share of a picture that is used as a progress bar.</param>
internal sealed partial record VisibleElement(
    string Name,
    string Contents,
    float ProgressBarFraction,
    Rect ScreenArea,
    Visual DrawnComponent
)
{
    // Animations and running progress bars cause smaller differences.
    private const float PositionTolerance = 24,
        SizeTolerance = 0.3f,
        ProgressBarFractionTolerance = 0.15f;

    /// <summary>The elements are ordered from back to front.</summary>
    /// <param name="isExcluded">Returns true for nodes to leave out.</param>
    /// <param name="includesCountdowns">True to include countdowns. They differ between two moments.</param>
    public static List<VisibleElement> FindVisibleElements(Predicate<Node>? isExcluded = null, bool includesCountdowns = false)
    {
        List<VisibleElement> seen = [];
        foreach (var entry in new DrawOrder().CollectSortedNodes(Node.Root, forHitTest: false))
        {
            var (node, visual) = (entry.Node, entry.Visual!);
            var shows = visual switch
            {
                Picture { Sprite: null, Solid: false } or Picture { Fill: <= 0 } => "",
                Picture picture => picture.Sprite?.Name ?? "area",
                Label label => !includesCountdowns && CountdownPattern.IsMatch(label.Text) ? "" : label.Text,
                Figure { Data: not null } => "figure",
                _ => "",
            };
            var opacity = entry.Alpha * visual.Alpha;
            var place = GetScreenArea(node);
            if (isExcluded?.Invoke(node) == true)
                continue;
            if (
                shows.Trim() != ""
                && opacity > 0.02f
                && place is { Width: > 1, Height: > 1 }
                && place.Overlaps(new(Min: default, Screen.Size))
            )
                seen.Add(
                    new(
                        GetShortPath(node),
                        $"{shows} {DescribeColor(visual.Color, opacity)}",
                        (visual as Picture)?.Fill ?? 1,
                        place,
                        visual
                    )
                );
        }
        return seen;
    }

    /// <summary>Opacity 1 hides everything behind the element.</summary>
    public float Opacity => float.Parse(Contents[(Contents.LastIndexOf(' ') + 1)..]);

    public static Rect GetScreenArea(Node node) =>
        new(Camera.WorldToScreen(node.WorldRect.Min), node.WorldRect.Size / Camera.CurrentVisibleArea.Size * Screen.Size);

    public static bool IsCountdown(string text) => CountdownPattern.IsMatch(text);

    /// <summary>Returns an empty text if nothing has changed.</summary>
    public static string DescribeDifferences(List<VisibleElement> before, List<VisibleElement> after)
    {
        var (unmatched, changes) = (after.ToList(), new List<string>());
        foreach (var element in before)
        {
            var index = unmatched.FindIndex(element.LooksSimilarTo);
            if (index >= 0)
                unmatched.RemoveAt(index);
            else
                changes.Add($"gone: {element}");
        }
        return string.Join('\n', changes.Concat(unmatched.Select(element => $"new: {element}")));
    }

    public override string ToString() =>
        $"{Name} {ScreenArea.Width:0}x{ScreenArea.Height:0} at {ScreenArea.Min.X:0},{ScreenArea.Min.Y:0}: {Contents}";

    [GeneratedRegex(@"\d+ ?[dhms:]( |\d|$)")]
    private static partial Regex CountdownPattern { get; }

    private static string DescribeColor(Color color, float opacity) =>
        $"#{color.R * 255:00}{color.G * 255:00}{color.B * 255:00} {opacity:0.0}";

    private static string GetShortPath(Node node) => string.Join('/', node.Path.Split('/').TakeLast(4));

    private bool LooksSimilarTo(VisibleElement other) =>
        Name == other.Name
        && Contents == other.Contents
        && MathF.Abs(ProgressBarFraction - other.ProgressBarFraction) < ProgressBarFractionTolerance
        && Vector2.Distance(ScreenArea.Center, other.ScreenArea.Center) < PositionTolerance
        && MathF.Abs(ScreenArea.Width / other.ScreenArea.Width - 1) < SizeTolerance;
}
