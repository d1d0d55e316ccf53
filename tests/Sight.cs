using System.Text.RegularExpressions;

namespace Tests;

/// <summary>What stands on the screen, as a player reads it.</summary>
internal static partial class Sight
{
    /// <summary>Every text, picture and figure in view below a node, with its name, in the order of the alphabet. Clocks tell only that they run.</summary>
    public static List<string> Of(Node root) => [.. Visuals(root).Select(Tell).Order(StringComparer.Ordinal)];

    /// <summary>Texts without a word and pictures without a face: what nobody has filled in.</summary>
    public static IEnumerable<string> Holes(Node root) =>
        Visuals(root)
            .Where(visual =>
                visual switch
                {
                    Label text => string.IsNullOrWhiteSpace(text.Text),
                    // Without a face, a button's picture is the area that can be pressed.
                    Picture { Sprite: null, Solid: false } => visual.Node.GetComponent<Button>() == null,
                    _ => false,
                }
            )
            .Select(visual => $"{visual.Node.Parent?.Name}/{visual.Node.Name}");

    public static bool IsClock(string text) => Clock().IsMatch(text);

    private static IEnumerable<Visual> Visuals(Node root) =>
        root.GetComponentsInChildren<Visual>(activeOnly: true).Where(visual => visual.Alpha > 0);

    private static string Tell(Visual visual) =>
        visual.Node.Name
        + visual switch
        {
            Label text => $": {Clock().Replace(text.Text, "(time)")} {ColorOf(visual)}",
            Picture picture => $" [{picture.Sprite?.Name}] {picture.Fill:0.0} {ColorOf(visual)}",
            Figure figure => $" {figure.Data?.Name} {figure.IsFrozen}",
            _ => "",
        }
        + (visual.Node.GetComponent<Button>() is { Interactable: false } ? " off" : "");

    private static string ColorOf(Visual visual) => $"{visual.Color.R:0.0#} {visual.Color.G:0.0#} {visual.Color.B:0.0#}";

    [GeneratedRegex(@"^(\d+[dhms] ?)+$|^\d+:\d\d(:\d\d)?$")]
    private static partial Regex Clock();
}
