namespace Tests.DiariesTests;

// What stands on the screen: texts, pictures, where they are, roughly, and whether they move.
internal sealed partial class Diary
{
    private const float Cell = 60;
    private const string Untinted = " #255255255 1.0";

    private static readonly float[] s_pauses = [0.4f, 0.5f, 0.7f];

    private readonly Dictionary<string, List<string>> _seen = [];

    /// <summary>The popup on top, or else the screen, with whoever teaches.</summary>
    private void See()
    {
        var scene = PopupManager.GetLastActivePopup<BasePopup>()?.Node ?? SceneController.Instance!.Node;
        var name = game.PopupName == "none" ? game.ScreenName : scene.Name;
        _text.WriteLine($"  sees {name}");
        var looks = new List<List<(string What, string Place)>> { Look(scene) };
        foreach (var pause in s_pauses)
        {
            game.Step(pause);
            looks.Add(Look(scene));
        }
        var lines = looks[0]
            .Where(seen => looks.TrueForAll(look => look.Exists(other => other.What == seen.What)))
            .Select(seen => $"{seen.What} {(looks.TrueForAll(look => look.Contains(seen)) ? seen.Place : "moves")}")
            .ToList();
        // Only who plays by a script has laid the items herself.
        if (hasItems && name == "board")
            lines.AddRange(game.Show().Split('\n').Skip(2).Where(item => item != "").Select(item => $"item at {item}"));
        // A scene that she knows is told by what is new.
        var known = _seen.GetValueOrDefault(name, []);
        foreach (var line in Without(known, lines))
            _text.WriteLine($"  - {line}");
        foreach (var line in Without(lines, known))
            _text.WriteLine($"  + {line}");
        _seen[name] = lines;
    }

    private static IEnumerable<string> Without(List<string> lines, List<string> others)
    {
        var left = others.ToList();
        foreach (var line in lines)
            if (left.FindIndex(other => IsSame(line, other)) is >= 0 and var index)
                left.RemoveAt(index);
            else
                yield return line;
    }

    /// <summary>What stands near the edge of a cell may come to lie in the next one.</summary>
    private static bool IsSame(string line, string other)
    {
        if (line == other)
            return true;
        var (end, otherEnd) = (line.LastIndexOf(' ') + 1, other.LastIndexOf(' ') + 1);
        return line[..end] == other[..otherEnd]
            && line[end..].Split(',').Select(ToInt).ToList() is [{ } x, { } y]
            && other[otherEnd..].Split(',').Select(ToInt).ToList() is [{ } otherX, { } otherY]
            && Math.Abs(x - otherX) <= 1
            && Math.Abs(y - otherY) <= 1;

        static int? ToInt(string text) => int.TryParse(text, out var number) ? number : null;
    }

    private static List<(string What, string Place)> Look(Node scene)
    {
        var guide = TutorialController.Instance.Guide?.Node;
        return
        [
            .. Seen.All(except: node =>
                    !(node.IsWithin(scene) || (guide is not null && node.IsWithin(guide)))
                    || node.GetInParents<ItemController>() is not null
                    || node.GetInParents<CellController>() is not null
                )
                .Select(seen => (Describe(seen), PlaceOf(seen.Place.Center))),
        ];
    }

    private static string Describe(Seen seen)
    {
        var shade = seen.Shows.LastIndexOf(" #", StringComparison.Ordinal);
        return $"{seen.Name.Split('/')[^1]} {Plain(seen.Shows[..shade])}{seen.Shows[shade..].Replace(Untinted, "")}";
    }

    private static string PlaceOf(Vector2 center) => $"{MathF.Round(center.X / Cell)},{MathF.Round(center.Y / Cell)}";
}
