using System.Text.RegularExpressions;

namespace Tests;

/// <summary>One picture, text or figure that a player sees: whose part it is, what it shows, how much of it, where it stands and how large.</summary>
internal sealed partial record Seen(string Name, string Shows, float Fill, Rect Place, Visual Visual)
{
    // What pulses or hops for attention is still where it belongs, and a clock runs on.
    private const float Sway = 24,
        Swell = 0.3f,
        Ticking = 0.15f;

    /// <summary>All that is on the screen, from back to front.</summary>
    /// <param name="clocks">Also those that run: whoever compares two moments leaves them out.</param>
    public static List<Seen> All(Predicate<Node>? except = null, bool clocks = false)
    {
        List<Seen> seen = [];
        foreach (var entry in new DrawOrder().CollectEntries(Node.Root, forPointer: false))
        {
            var (node, visual) = (entry.Node, entry.Visual!);
            var shows = visual switch
            {
                Picture { Sprite: null, Solid: false } or Picture { Fill: <= 0 } => "",
                Picture picture => picture.Sprite?.Name ?? "area",
                Label label => !clocks && Clock.IsMatch(label.Text) ? "" : label.Text,
                Figure { Data: not null } => "figure",
                _ => "",
            };
            var strength = entry.Alpha * visual.Alpha;
            var place = PlaceOf(node);
            if (except?.Invoke(node) == true)
                continue;
            if (
                shows.Trim() != ""
                && strength > 0.02f
                && place is { Width: > 1, Height: > 1 }
                && place.Overlaps(new(Min: default, Screen.Size))
            )
                seen.Add(new(NameOf(node), $"{shows} {Shade(visual.Color, strength)}", (visual as Picture)?.Fill ?? 1, place, visual));
        }
        return seen;
    }

    /// <summary>1 for what hides all that lies behind it.</summary>
    public float Strength => float.Parse(Shows[(Shows.LastIndexOf(' ') + 1)..]);

    public static Rect PlaceOf(Node node) =>
        new(Camera.WorldToScreen(node.WorldRect.Min), node.WorldRect.Size / Camera.CurrentVisibleArea.Size * Screen.Size);

    public static bool IsClock(string text) => Clock.IsMatch(text);

    /// <summary>What has gone and what has come, as a test names it.</summary>
    public static string Difference(List<Seen> before, List<Seen> after)
    {
        var (left, missing) = (after.ToList(), new List<string>());
        foreach (var sight in before)
            if (left.FindIndex(sight.Is) is >= 0 and var index)
                left.RemoveAt(index);
            else
                missing.Add($"gone: {sight}");
        return string.Join('\n', missing.Concat(left.Select(sight => $"new: {sight}")));
    }

    public override string ToString() => $"{Name} {Place.Width:0}x{Place.Height:0} at {Place.Min.X:0},{Place.Min.Y:0}: {Shows}";

    [GeneratedRegex(@"\d+ ?[dhms:]( |\d|$)")]
    private static partial Regex Clock { get; }

    private static string Shade(Color color, float strength) => $"#{color.R * 255:00}{color.G * 255:00}{color.B * 255:00} {strength:0.0}";

    private static string NameOf(Node node) => string.Join('/', node.Path.Split('/').TakeLast(4));

    private bool Is(Seen other) =>
        Name == other.Name
        && Shows == other.Shows
        && MathF.Abs(Fill - other.Fill) < Ticking
        && Vector2.Distance(Place.Center, other.Place.Center) < Sway
        && MathF.Abs(Place.Width / other.Place.Width - 1) < Swell;
}
