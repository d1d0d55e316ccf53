using System.Text.RegularExpressions;

namespace Tests.FeaturesTests;

/// <summary>
/// Notes what each act of the player changes before her eyes and ears, and what is reported of it. A line names the act; in brackets what
/// stands on top if that is something else; what has come (+), gone (-) and changed (~) since that was last on top; what flashed up (*);
/// sounds; and reports. Amounts, prizes and times are left out: designers change them.
/// </summary>
internal sealed partial class Passage(PlayedGame game)
{
    /// <summary>Move by themselves, or show what a prize happens to be.</summary>
    private static readonly string[] Unsteady =
    [
        "Trail",
        "SpawnerTwinkle",
        "Ripple",
        "BoosterItemCountParent",
        "BoosterPlusIconParent",
        "ParentView",
        "MetaTaskBoardIcon",
        "MetaTaskIndicatorContainer",
        "TaskRewardRow",
    ];

    private readonly List<string> _told = [];
    private readonly Dictionary<object, Dictionary<Node, string>> _seen = [];
    private readonly HashSet<string> _passing = [];
    private int _frames;

    private object Top => PopupManager.GetLastActivePopup<BasePopup>() is { } popup ? popup : game.ScreenName;

    public Passage Tap(string place) => Act($"tap {place}", () => game.Tap(place));

    /// <summary>Taps a show away.</summary>
    public Passage Go() => Act("go on", () => game.Tap("px:560,2300"));

    public Passage Back() => Act("back", () => game.PressKey(Key.Escape));

    public Passage Take() => Act("pay", () => game.TakeFromStore());

    public Passage Act(string name, Action act)
    {
        if (_seen.Count == 0)
            Settle();
        game.TakeSounds();
        _passing.Clear();
        var reports = game.Journal?.Entries.Count ?? 0;
        var before = Top;
        _seen[before] = Look();
        game.AfterFrame += Watch;
        act();
        Settle();
        game.AfterFrame -= Watch;
        List<string> told = [$"{name}:"];
        if (Top != before)
            told.Add($"[{(Top is string screen ? screen : game.PopupName)}]");
        if (_seen.TryGetValue(Top, out var was))
            told.AddRange(Compare(was, Look()));
        told.AddRange(Names("*", _passing));
        told.AddRange(Names("(", game.TakeSounds().Select(sound => Kinds().Replace(sound, "Collect")), ")"));
        told.AddRange(
            Names(
                "{",
                game.Journal?.Entries.Skip(reports)
                    .Where(entry => !entry.IsAttribution && !entry.Name.StartsWith("segment_"))
                    .Select(entry => Kinds().Replace(entry.Name, "prize")) ?? [],
                "}"
            )
        );
        _told.Add(string.Join(' ', told));
        return this;
    }

    /// <summary>Compares with what was noted. PASSAGES names the folder in which to note how it goes now, after a change that is meant.</summary>
    public void GoesAs(string name)
    {
        if (Environment.GetEnvironmentVariable("PASSAGES") is { } folder)
            File.WriteAllLines(Path.Combine(folder, $"{name}.txt"), _told);
        else
            Assert.Equal(File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "Features", "passages", $"{name}.txt")), _told);
    }

    private void Settle()
    {
        game.Step(0.2f);
        game.StepUntil(() => game.TakesInput && !game.Master.IsAnimating(), 30);
        // What still moves needs no fine steps.
        game.Frames(50, 1 / 20f);
    }

    /// <summary>Sparks, and a word or two that fade.</summary>
    private void Watch()
    {
        if (++_frames % 4 != 0)
            return;
        foreach (var node in Node.Root.Tree())
            if (
                node.IsActiveInTree
                && node.Components.Any(part => part is Particles or WarningText)
                && node.Parent is { } above
                && !_seen.Values.Any(seen => seen.ContainsKey(above) && seen.ContainsKey(node))
            )
                _passing.Add(NameOf(node));
    }

    private static IEnumerable<string> Compare(Dictionary<Node, string> before, Dictionary<Node, string> after) =>
        [
            .. Names("+", after.Keys.Where(node => !before.ContainsKey(node) && IsUppermost(node, before)).Select(NameOf)),
            .. Names("-", before.Keys.Where(node => !after.ContainsKey(node) && IsUppermost(node, after)).Select(NameOf)),
            .. Names("~", after.Keys.Where(node => before.TryGetValue(node, out var was) && was != after[node]).Select(NameOf)),
        ];

    /// <summary>Of what comes or goes together.</summary>
    private static bool IsUppermost(Node node, Dictionary<Node, string> other) => node.Parent is not { } above || other.ContainsKey(above);

    private static string[] Names(string sign, IEnumerable<string> names, string end = "") =>
        names.Where(name => name != "" && !Unsteady.Contains(name)).Distinct().Order(StringComparer.Ordinal).ToList() is { Count: > 0 } all
            ? [$"{sign}{string.Join(' ', all)}{end}"]
            : [];

    /// <summary>A part without a name of its own goes by what it belongs to.</summary>
    private static string NameOf(Node node) =>
        !char.IsUpper(node.Name.FirstOrDefault()) ? node.Parent is { } above ? NameOf(above) : "" : node.Name;

    private static Dictionary<Node, string> Look() =>
        Node.Root.Tree().Where(node => node.IsActiveInTree && node.WorldScale is { X: not 0, Y: not 0 }).ToDictionary(node => node, Tell);

    private static string Tell(Node node) =>
        string.Concat(node.Components.OfType<Visual>().Select(Tell)) + (node.Get<Button>() is { Interactable: false } ? " off" : "");

    private static string Tell(Visual visual) =>
        visual switch
        {
            { Alpha: < 0.05f } => "",
            Label text => Clock().Replace(text.Text, ""),
            Picture picture => $"{picture.Sprite?.Name} {picture.Fill:0.00}",
            Figure figure => $"{figure.Skin} {figure.Frozen}",
            _ => "",
        };

    [GeneratedRegex(@"^(\d+[dhms] ?)+$|^\d+:\d\d(:\d\d)?$")]
    private static partial Regex Clock();

    [GeneratedRegex("^(Collect(Coin|Gem|Energy)|RewardArrival|MetaPurchaseArrival|(coin|gem|energy|booster)_get|reward_spawn)$")]
    private static partial Regex Kinds();
}
