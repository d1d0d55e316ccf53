using System.Text.RegularExpressions;

namespace Tests.DiariesTests;

// What stands on the screen: texts, pictures, where they are, roughly, and whether they move.
internal sealed partial class Diary
{
    private const float Cell = 30,
        MarkCell = 10;
    private const string Untinted = " #255255255 1.0";

    private static readonly float[] s_pauses = [0.4f, 0.5f, 0.7f];

    private readonly Dictionary<string, List<Line>> _seen = [];

    /// <summary>The popup on top, or else the screen, with whoever teaches.</summary>
    /// <returns>Whether it is not as it was the last time.</returns>
    private bool See()
    {
        var scene = PopupManager.FindTopLayerPopup<BasePopup>()?.Node ?? SceneController.Instance!.Node;
        var name = _game.PopupName == "none" ? _game.ScreenName : scene.Name;
        _text.WriteLine($"  sees {name}");
        var looks = new List<List<Sighting>> { Look(scene) };
        foreach (var pause in s_pauses)
        {
            _game.RunFor(pause);
            looks.Add(Look(scene));
        }
        var lines = looks[0]
            .Where(seen => looks.TrueForAll(look => look.Exists(other => other.What == seen.What)))
            .Select(seen => new Line(
                seen.What
                    + (looks.TrueForAll(look => look.Exists(other => (other.What, other.Does) == (seen.What, seen.Does))) ? seen.Does : "")
                    + (looks.TrueForAll(look => look.Exists(other => IsStill(seen, other))) ? Tell(seen.Place) : " moves"),
                seen.Amount
            ))
            .ToList();
        if (_hasItems && name == "board")
            lines.AddRange(_game.DescribeState().Split('\n').Skip(2).Where(item => item != "").Select(item => new Line($"item at {item}")));
        lines.AddRange(LookAboveTheDim().Concat(FeelForButtons()).Select(line => new Line(line)));
        // A scene that she knows is told by what is new.
        var known = _seen.GetValueOrDefault(name, []);
        var now = Match(lines, known);
        List<string> changes =
        [
            .. Match(known, lines).Where(pair => pair.Same is null).Select(pair => $"  - {pair.Line.Text}"),
            .. now.Where(pair => pair.Same is null).Select(pair => $"  + {pair.Line.Text}"),
            // Whatever a number is, it has to grow when there is more and to shrink when there is less.
            .. now.Where(pair => MathF.Abs(pair.Line.Amount - (pair.Same ?? pair.Line).Amount) > 0.01f)
                .Select(pair => $"  {(pair.Line.Amount > pair.Same!.Value.Amount ? "more" : "less")} {pair.Line.Text}"),
        ];
        changes.ForEach(_text.WriteLine);
        _seen[name] = lines;
        return changes.Count > 0;
    }

    /// <summary>Each line with the one that says the same, if there is one.</summary>
    private static List<(Line Line, Line? Same)> Match(List<Line> lines, List<Line> others)
    {
        var left = others.ToList();
        return lines.ConvertAll(line =>
        {
            if (left.FindIndex(other => IsSame(line.Text, other.Text)) is not (>= 0 and var index))
                return (line, (Line?)null);
            var same = left[index];
            left.RemoveAt(index);
            return (line, same);
        });
    }

    /// <summary>What stands near the edge of a cell may come to lie in the next one, and a shower of coins never falls twice alike.</summary>
    private static bool IsSame(string line, string other)
    {
        if (line == other)
            return true;
        var isFlight = line.StartsWith(Moves, StringComparison.Ordinal);
        var (place, otherPlace) = (PlaceAtEnd().Match(line), PlaceAtEnd().Match(other));
        return place.Success
            && otherPlace.Success
            && line[..place.Index] == other[..otherPlace.Index]
            && Numbers(place)
                .Zip(Numbers(otherPlace))
                .All(pair => Math.Abs(pair.First - pair.Second) <= (isFlight ? Math.Max(1, pair.First / 8) : 1));

        // Texts have no size.
        static IEnumerable<int> Numbers(Match place) =>
            place.Groups.Values.Skip(1).Select(number => number.Success ? int.Parse(number.Value) : 0);
    }

    private List<Sighting> Look(Node scene)
    {
        var guide = TutorialController.Instance.Guide?.Node;
        return
        [
            .. Seen.All(
                    except: node =>
                        !(node.IsSelfOrDescendantOf(scene) || (guide is not null && node.IsSelfOrDescendantOf(guide)))
                        || node.GetComponentInParents<ItemController>() is not null
                        || node.GetComponentInParents<CellController>() is not null,
                    clocks: true
                )
                .Select(seen => new Sighting(Describe(seen), DoingOf(seen), PlaceOf(seen), AmountOf(seen))),
            .. _hasItems && _game is { PopupName: "none", ScreenName: "board" } ? LookAtMarks() : [],
        ];
    }

    /// <summary>What cells and items of the board carry besides their own pictures, enlarged and from the middle of each.</summary>
    private static IEnumerable<Sighting> LookAtMarks() =>
        // Items are used again from game to game, and so they lie in another order each time.
        from part in Node
            .Root.GetComponentsInChildren<ItemController>(activeOnly: true)
            .Select(item => (item.Entity.BoardIndex, item.Node))
            .Concat(
                Node.Root.GetComponentsInChildren<CellController>(activeOnly: true).Select(cell => (cell.CellEntity.BoardIndex, cell.Node))
            )
            .OrderBy(part => $"{part.BoardIndex}", StringComparer.Ordinal)
        let middle = Camera.WorldToScreen(part.Node.WorldPosition)
        from seen in Seen.All(except: node => !node.IsSelfOrDescendantOf(part.Node))
        where !seen.Shows.StartsWith("items/", StringComparison.Ordinal) && !seen.Name.EndsWith("/Background", StringComparison.Ordinal)
        let place = new Rect((seen.Place.Min - middle) * (Cell / MarkCell), seen.Place.Size * (Cell / MarkCell))
        select new Sighting($"{part.BoardIndex} has {Describe(seen)}", "", place, AmountOf(seen));

    /// <summary>What a lesson is about stands out from all that it has darkened.</summary>
    private static IEnumerable<string> LookAboveTheDim()
    {
        if (TutorialController.Instance.Guide is not { } guide)
            return [];
        var seen = Seen.All(clocks: true);
        var dim = seen.FindIndex(part => part.Visual == guide.Background);
        return seen.Skip(dim < 0 ? seen.Count : dim + 1)
            .Where(part => !part.Visual.Node.IsSelfOrDescendantOf(guide.Node))
            .Select(part => $"bright {OwnerOf(part.Visual.Node)}")
            .Distinct()
            .Order(StringComparer.Ordinal);
    }

    /// <summary>What answers a tap: a lesson locks all but one thing, and a popup all that lies under it.</summary>
    private static IEnumerable<string> FeelForButtons() =>
        HeadlessEngine
            .GetReachableButtons()
            .Where(button => button.GetComponent<Button>() is { Enabled: true, Interactable: true } && button.Parent?.Name != "FpsText")
            .Select(button => $"answers {Plain($"{button.Parent?.Name}/{button.Name}")}")
            .Distinct()
            .Order(StringComparer.Ordinal);

    private static string OwnerOf(Node node) =>
        node.GetComponentInParents<ItemController>() is { } item ? $"item {item.Entity.BoardIndex}"
        : node.GetComponentInParents<CellController>() is { } cell ? $"cell {cell.CellEntity.BoardIndex}"
        : Plain(node.GetComponentInParents<Sorting>()?.Node.Name ?? node.Name);

    private static string Describe(Seen seen)
    {
        var shade = seen.Shows.LastIndexOf(" #", StringComparison.Ordinal);
        var fill = BarOf(seen)?.GetFillShare() switch
        {
            null => "",
            < 1 / 3f => " begun",
            < 2 / 3f => " half",
            < 1 => " nearly",
            _ => " full",
        };
        var shows = seen.Visual is Label ? Rough(seen.Shows[..shade]) : PictureOf(seen.Shows[..shade]);
        if (seen.Visual is Figure figure)
            shows += $" {PictureOf(figure.Art ?? figure.Data!.Name)} {figure.Skin}".TrimEnd();
        return $"{seen.Name.Split('/')[^1]} {shows}{seen.Shows[shade..].Replace(Untinted, "")}{fill}";
    }

    /// <summary>Which items come up is the balance's to change, and a coin turns too fast to tell its sides.</summary>
    private static string PictureOf(string name) =>
        name.StartsWith("items/", StringComparison.Ordinal) || name.StartsWith("coin-spin#", StringComparison.Ordinal) ? Plain(name) : name;

    private static string DoingOf(Seen seen) =>
        seen.Visual switch
        {
            Figure { IsFrozen: true } => " still",
            Figure figure when figure.GetPlayback() is { IsLooping: true } clip => $" {clip.Name}",
            _ => "",
        };

    /// <summary>Its middle and, of a picture, its size. A bar's fill counts as the whole bar, for its width is a number.</summary>
    private static Rect PlaceOf(Seen seen) =>
        seen.Visual is Label ? new(seen.Place.Center, Size: default)
        : BarOf(seen) is { } bar ? Seen.PlaceOf(bar.GetFillArea())
        : seen.Place;

    private static string Tell(Rect place)
    {
        var size = place.Size == default ? "" : $" {ToCells(place.Width)}x{ToCells(place.Height)}";
        return $" {ToCells(place.Center.X)},{ToCells(place.Center.Y)}{size}";
    }

    /// <summary>The first number of a text, or how full a bar is. What a clock says is up to the time.</summary>
    private static float AmountOf(Seen seen) =>
        BarOf(seen) is { } bar ? bar.GetFillShare()
        : seen.Visual is Label label
        && !Seen.IsClock(label.Text)
        && float.TryParse(Number().Match(label.Text).Value.Replace(",", ""), out var amount)
            ? amount
        : 0;

    /// <summary>What breathes or sways a little stands still.</summary>
    private static bool IsStill(Sighting seen, Sighting later) =>
        seen.What == later.What
        && Vector2.Distance(seen.Place.Center, later.Place.Center) < Cell
        && Vector2.Distance(seen.Place.Size, later.Place.Size) < Cell;

    private static ProgressBarBase? BarOf(Seen seen) =>
        seen.Visual.Node.GetComponentInParents<ProgressBarBase>() is { } bar && bar.FillImage == seen.Visual ? bar : null;

    private readonly record struct Sighting(string What, string Does, Rect Place, float Amount);

    private readonly record struct Line(string Text, float Amount = 0);

    private static int ToCells(float length) => (int)MathF.Round(length / Cell);

    [GeneratedRegex(@" (-?\d+),(-?\d+)(?: (\d+)x(\d+))?$")]
    private static partial Regex PlaceAtEnd();
}
