/*
 * Turns the visuals under a node into comparable text lines and finds the empty ones. Both paths
 * start from FindVisuals, so inactive or fully transparent visuals are neither described nor
 * reported.
 */
using System.Text.RegularExpressions;

namespace Tests;

internal static partial class VisualDescriber
{
    /// <summary>The texts are in alphabetical order, and countdowns appear as "(time)".</summary>
    public static List<string> Describe(Node root) => [.. FindVisuals(root).Select(Describe).Order(StringComparer.Ordinal)];

    /// <summary>These are probably mistakes.</summary>
    public static IEnumerable<string> FindEmptyVisuals(Node root) =>
        FindVisuals(root)
            .Where(visual =>
                visual switch
                {
                    Label text => string.IsNullOrWhiteSpace(text.Text),
                    // A picture without a sprite can be the touch area of a button.
                    Picture { Sprite: null, Solid: false } => visual.Node.GetComponent<Button>() == null,
                    _ => false,
                }
            )
            .Select(visual => $"{visual.Node.Parent?.Name}/{visual.Node.Name}");

    public static bool IsCountdown(string text) => GetCountdownPattern().IsMatch(text);

    private static IEnumerable<Visual> FindVisuals(Node root) =>
        root.GetComponentsInChildren<Visual>(activeOnly: true).Where(visual => visual.Alpha > 0);

    /// <summary>
    /// A picture without a sprite keeps its empty brackets, as in "Icon [] 1.0". The ending " off"
    /// needs a non-interactable button on the visual's own node, not on a parent.
    /// </summary>
    private static string Describe(Visual visual) =>
        visual.Node.Name
        + visual switch
        {
            Label text => $": {GetCountdownPattern().Replace(text.Text, "(time)")} {DescribeColor(visual)}",
            Picture picture => $" [{picture.Sprite?.Name}] {picture.Fill:0.0} {DescribeColor(visual)}",
            Figure figure => $" {figure.Data?.Name} {figure.IsFrozen}",
            _ => "",
        }
        + (visual.Node.GetComponent<Button>() is { Interactable: false } ? " off" : "");

    /// <summary>
    /// Alpha is left out, so a partial fade doesn't change the description. 1 becomes "1.0" and
    /// 0.256 becomes "0.26".
    /// </summary>
    private static string DescribeColor(Visual visual) => $"{visual.Color.R:0.0#} {visual.Color.G:0.0#} {visual.Color.B:0.0#}";

    /// <summary>
    /// The anchors demand that the whole text is a time: "1d 5h" and "3:07" match, "Wait 5s" and
    /// "3:7" don't.
    /// </summary>
    [GeneratedRegex(@"^(\d+[dhms] ?)+$|^\d+:\d\d(:\d\d)?$")]
    private static partial Regex GetCountdownPattern();
}
