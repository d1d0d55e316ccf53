/*
 * Describes the visible elements of the current screen or popup as text lines and writes how they
 * differ from the last time the same screen was recorded. TryRecordScreenChanges looks at the
 * scene several times while the game runs, keeps what stays visible and adds highlighted parts and
 * tappable buttons. PairSimilarLines then matches these lines with the remembered ones, and
 * unmatched lines become "-" or "+". Positions are rounded to a coarse grid and compared with a
 * tolerance, so tiny shifts do not count as changes. Calling it advances the game's time.
 */
using System.Text.RegularExpressions;

namespace Tests.DiariesTests;

// Records the texts and sprites on the screen with their approximate positions.
internal sealed partial class SnapshotRecorder
{
    /// <summary>
    /// Decorations of the board are enlarged by 30 / 10 = 3 before rounding, so a shift of 10 units
    /// already counts as one grid step.
    /// </summary>
    private const float RoundingGridSize = 30,
        RoundingGridSizeOfBoardDecorations = 10;
    /// <summary>
    /// DescribeElement removes this ending, so a color is written just where it differs from the
    /// default.
    /// </summary>
    private const string DefaultColorDescription = " #255255255 1.0";

    /// <summary>
    /// Gives looks after 0, 0.4, 0.9 and 1.6 seconds. The pauses differ because a motion that
    /// repeats every 0.5 seconds would seem to stand still with equal pauses of that length.
    /// </summary>
    private static readonly float[] s_secondsBetweenScreenChecks = [0.4f, 0.5f, 0.7f];

    /// <summary>
    /// Holds the full list of lines from the latest look at each screen or popup, so returning to a
    /// screen compares it with its own last state.
    /// </summary>
    private readonly Dictionary<string, List<RecordedLine>> _recordedLinesByScreen = [];

    /// <summary>Records the changes of the top popup or the screen, and of the tutorial's guide.</summary>
    /// <returns>Whether there are changes.</returns>
    private bool TryRecordScreenChanges()
    {
        var scene = PopupManager.FindPopupInTopLayer<BasePopup>()?.Node ?? BoardSceneController.Instance!.Node;
        // Without a popup, the name comes from the game's screen, because the board's scene node
        // is also the fallback for other screens.
        var name = _game.PopupName == "none" ? _game.ScreenName : scene.Name;
        _snapshotText.WriteLine($"  sees {name}");
        var looks = new List<List<RecordedScreenElement>> { DescribeVisibleElements(scene) };
        foreach (var pause in s_secondsBetweenScreenChecks)
        {
            _game.RunFor(pause);
            looks.Add(DescribeVisibleElements(scene));
        }
        // Keeps elements whose description occurs in all four looks. The animation is added if it
        // also stayed the same, and the position if a matching element stayed close by. Otherwise
        // the animation is left out and " moves" replaces the position, so the text does not
        // depend on the moment of the look.
        var lines = looks[0]
            .Where(seen => looks.TrueForAll(look => look.Exists(other => other.Description == seen.Description)))
            .Select(seen => new RecordedLine(
                seen.Description
                    + (
                        looks.TrueForAll(look =>
                            look.Exists(other => (other.Description, other.Animation) == (seen.Description, seen.Animation))
                        )
                            ? seen.Animation
                            : ""
                    )
                    + (
                        looks.TrueForAll(look => look.Exists(other => HasSamePosition(seen, other)))
                            ? DescribePosition(seen.ScreenArea)
                            : " moves"
                    ),
                seen.NumberOrProgress
            ))
            .ToList();
        // Items are left out of the visible elements, so they are taken from the game's state
        // here, after its first two lines.
        if (_recordsBoardItems && name == "board")
            lines.AddRange(
                _game.DescribeGameState().Split('\n').Skip(2).Where(item => item != "").Select(item => new RecordedLine($"item at {item}"))
            );
        lines.AddRange(DescribePartsHighlightedByTutorial().Concat(DescribeTappableButtons()).Select(line => new RecordedLine(line)));
        // A screen seen for the first time has no known lines, so all of its lines are written as
        // new.
        var known = _recordedLinesByScreen.GetValueOrDefault(name, []);
        var now = PairSimilarLines(lines, known);
        // Pairs in both directions: old lines without a partner are gone, new ones without a
        // partner were added. For numbers, a new line is compared with itself, which gives a
        // difference of 0 and keeps the access to the missing partner from being reached.
        List<string> changes =
        [
            .. PairSimilarLines(known, lines).Where(pair => pair.Same is null).Select(pair => $"  - {pair.Line.Text}"),
            .. now.Where(pair => pair.Same is null).Select(pair => $"  + {pair.Line.Text}"),
            // Records only whether numbers have grown or shrunk.
            .. now.Where(pair => MathF.Abs(pair.Line.NumberOrProgress - (pair.Same ?? pair.Line).NumberOrProgress) > 0.01f)
                .Select(pair => $"  {(pair.Line.NumberOrProgress > pair.Same!.Value.NumberOrProgress ? "more" : "less")} {pair.Line.Text}"),
        ];
        changes.ForEach(_snapshotText.WriteLine);
        // Stores the complete list even if nothing changed, so the next comparison starts from the
        // latest positions and numbers.
        _recordedLinesByScreen[name] = lines;
        return changes.Count > 0;
    }

    /// <summary>Pairs each line with a similar one of the other list, or with null.</summary>
    private static List<(RecordedLine Line, RecordedLine? Same)> PairSimilarLines(List<RecordedLine> lines, List<RecordedLine> otherLines)
    {
        // Works on a copy, because matched lines are removed from it. Each line can thus be a
        // partner once, and three equal lines against two leave one unmatched.
        var left = otherLines.ToList();
        return lines.ConvertAll(line =>
        {
            // FindIndex returns -1 if no similar line is left, which fails the pattern and gives
            // null.
            if (left.FindIndex(other => AreLinesSimilar(line.Text, other.Text)) is not (>= 0 and var index))
                return (line, (RecordedLine?)null);
            var same = left[index];
            left.RemoveAt(index);
            return (line, same);
        });
    }

    /// <summary>Ignores small rounding errors of positions, and larger ones of flying coins.</summary>
    private static bool AreLinesSimilar(string line, string otherLine)
    {
        if (line == otherLine)
            return true;
        // For motion, the tolerance is an eighth of the line's own number but at least 1: 40
        // allows a difference of 5, and 8 allows 1.
        var isFlight = line.StartsWith(MotionLinePrefix, StringComparison.Ordinal);
        // The text before the position must be equal. "Title 3,4" is similar to "Title 4,4" but
        // not to "Title 5,4".
        var (place, otherPlace) = (PositionAtLineEndRegex().Match(line), PositionAtLineEndRegex().Match(otherLine));
        return place.Success
            && otherPlace.Success
            && line[..place.Index] == otherLine[..otherPlace.Index]
            && Numbers(place)
                .Zip(Numbers(otherPlace))
                .All(pair => Math.Abs(pair.First - pair.Second) <= (isFlight ? Math.Max(1, pair.First / 8) : 1));

        // The position of a text has no size, so the missing numbers count as 0.
        static IEnumerable<int> Numbers(Match place) =>
            place.Groups.Values.Skip(1).Select(number => number.Success ? int.Parse(number.Value) : 0);
    }

    private List<RecordedScreenElement> DescribeVisibleElements(Node scene)
    {
        // The tutorial's guide is included although it need not lie below the scene's node. Items
        // and cells are excluded here, and their decorations are added separately while the board
        // is open and its items are recorded.
        var guide = TutorialController.Instance.Overlay?.Node;
        return
        [
            .. VisibleElement
                .FindVisibleElements(
                    isExcluded: node =>
                        !(node.IsSelfOrDescendantOf(scene) || (guide is not null && node.IsSelfOrDescendantOf(guide)))
                        || node.GetComponentInParents<ItemController>() is not null
                        || node.GetComponentInParents<CellController>() is not null,
                    includesCountdowns: true
                )
                .Select(seen => new RecordedScreenElement(
                    DescribeElement(seen),
                    DescribeAnimation(seen),
                    GetRecordedScreenArea(seen),
                    GetNumberOrProgress(seen)
                )),
            .. _recordsBoardItems && _game is { PopupName: "none", ScreenName: "board" } ? GetDecorationsOfCellsAndItems() : [],
        ];
    }

    /// <summary>
    /// Returns marks such as frames. Their relative positions are multiplied to record smaller differences than elsewhere.
    /// </summary>
    private static IEnumerable<RecordedScreenElement> GetDecorationsOfCellsAndItems() =>
        // Item nodes are reused, so their order varies.
        from part in Node
            .Root.GetComponentsInChildren<ItemController>(activeOnly: true)
            .Select(item => (item.Entity.BoardIndex, item.Node))
            .Concat(
                Node.Root.GetComponentsInChildren<CellController>(activeOnly: true).Select(cell => (cell.CellEntity.BoardIndex, cell.Node))
            )
            .OrderBy(part => $"{part.BoardIndex}", StringComparer.Ordinal)
        let middle = Camera.WorldToScreen(part.Node.WorldPosition)
        from seen in VisibleElement.FindVisibleElements(isExcluded: node => !node.IsSelfOrDescendantOf(part.Node))
        where !seen.Contents.StartsWith("items/", StringComparison.Ordinal) && !seen.Name.EndsWith("/Background", StringComparison.Ordinal)
        let place = new Rect(
            (seen.ScreenArea.Min - middle) * (RoundingGridSize / RoundingGridSizeOfBoardDecorations),
            seen.ScreenArea.Size * (RoundingGridSize / RoundingGridSizeOfBoardDecorations)
        )
        select new RecordedScreenElement($"{part.BoardIndex} has {DescribeElement(seen)}", "", place, GetNumberOrProgress(seen));

    /// <summary>Returns what a tutorial shows above its dimmed background.</summary>
    private static IEnumerable<string> DescribePartsHighlightedByTutorial()
    {
        if (TutorialController.Instance.Overlay is not { } guide)
            return [];
        var seen = VisibleElement.FindVisibleElements(includesCountdowns: true);
        // Elements listed after the background count as bright. If the background is not among the
        // visible elements, everything is skipped. The guide's own nodes are left out because they
        // are recorded with the screen.
        var dim = seen.FindIndex(part => part.DrawnComponent == guide.Background);
        return seen.Skip(dim < 0 ? seen.Count : dim + 1)
            .Where(part => !part.DrawnComponent.Node.IsSelfOrDescendantOf(guide.Node))
            .Select(part => $"bright {GetItemCellOrLayerName(part.DrawnComponent.Node)}")
            .Distinct()
            .Order(StringComparer.Ordinal);
    }

    /// <summary>A tutorial and a popup lock other buttons.</summary>
    private static IEnumerable<string> DescribeTappableButtons() =>
        HeadlessEngine
            .GetReachableButtons()
            .Where(button => button.GetComponent<Button>() is { Enabled: true, Interactable: true } && button.Parent?.Name != "FpsText")
            .Select(button => $"answers {RemoveNumbers($"{button.Parent?.Name}/{button.Name}")}")
            .Distinct()
            .Order(StringComparer.Ordinal);

    /// <summary>
    /// The item is looked up before the cell, so a node below both is named after the item. Other
    /// nodes take the name of the nearest Sorting, which merges the parts of one layer into a
    /// single line.
    /// </summary>
    private static string GetItemCellOrLayerName(Node node) =>
        node.GetComponentInParents<ItemController>() is { } item ? $"item {item.Entity.BoardIndex}"
        : node.GetComponentInParents<CellController>() is { } cell ? $"cell {cell.CellEntity.BoardIndex}"
        : RemoveNumbers(node.GetComponentInParents<Sorting>()?.Node.Name ?? node.Name);

    private static string DescribeElement(VisibleElement element)
    {
        // The contents must include " #" before the color, or the slices below throw. The last
        // occurrence is used, so the same characters inside a text remain part of it.
        var shade = element.Contents.LastIndexOf(" #", StringComparison.Ordinal);
        // Coarse steps keep small changes of progress out of the description: 0.2 is begun, 0.5
        // half, 0.7 nearly and 1 full. GetNumberOrProgress still keeps the exact value for "more"
        // and "less".
        var fill = FindProgressBar(element)?.GetFractionOfMaxValue() switch
        {
            null => "",
            < 1 / 3f => " begun",
            < 2 / 3f => " half",
            < 1 => " nearly",
            _ => " full",
        };
        var shows =
            element.DrawnComponent is Label ? RoundNumbers(element.Contents[..shade]) : SimplifySpriteName(element.Contents[..shade]);
        // Trimming removes the space that an empty skin would leave at the end.
        if (element.DrawnComponent is Figure figure)
            shows += $" {SimplifySpriteName(figure.Art ?? figure.Data!.Name)} {figure.Skin}".TrimEnd();
        return $"{element.Name.Split('/')[^1]} {shows}{element.Contents[shade..].Replace(DefaultColorDescription, "")}{fill}";
    }

    /// <summary>Removes the numbers of items, because the config may change them, and of the frames of a spinning coin.</summary>
    private static string SimplifySpriteName(string name) =>
        name.StartsWith("items/", StringComparison.Ordinal) || name.StartsWith("coin-spin#", StringComparison.Ordinal)
            ? RemoveNumbers(name)
            : name;

    /// <summary>
    /// Kept apart from the description, so a figure that changes its clip between two looks is
    /// still found as the same element. A clip that plays once gives no text here.
    /// </summary>
    private static string DescribeAnimation(VisibleElement element) =>
        element.DrawnComponent switch
        {
            Figure { IsFrozen: true } => " still",
            Figure figure when figure.GetPlayback() is { IsLooping: true } clip => $" {clip.ClipName}",
            _ => "",
        };

    /// <summary>
    /// Returns the center and, except for texts, the size. For the fill of a progress bar, returns the area of the whole bar.
    /// </summary>
    private static Rect GetRecordedScreenArea(VisibleElement element) =>
        element.DrawnComponent is Label ? new(element.ScreenArea.Center, Size: default)
        : FindProgressBar(element) is { } bar ? VisibleElement.GetScreenArea(bar.GetFillArea())
        : element.ScreenArea;

    /// <summary>
    /// A center of 150,300 and a size of 90x60 give " 5,10 3x2". PositionAtLineEndRegex must be
    /// able to read this format, or rounding differences would appear as changes.
    /// </summary>
    private static string DescribePosition(Rect screenArea)
    {
        var size = screenArea.Size == default ? "" : $" {ConvertToGridUnits(screenArea.Width)}x{ConvertToGridUnits(screenArea.Height)}";
        return $" {ConvertToGridUnits(screenArea.Center.X)},{ConvertToGridUnits(screenArea.Center.Y)}{size}";
    }

    /// <summary>Returns the first number of a text, or the fill of a progress bar. Countdowns count as 0.</summary>
    private static float GetNumberOrProgress(VisibleElement element) =>
        FindProgressBar(element) is { } bar ? bar.GetFractionOfMaxValue()
        : element.DrawnComponent is Label label
        && !VisibleElement.IsCountdown(label.Text)
        && float.TryParse(NumberRegex().Match(label.Text).Value.Replace(",", ""), out var amount)
            ? amount
        : 0;

    /// <summary>
    /// Compares unrounded values, so an element near the border between two grid steps does not
    /// seem to move.
    /// </summary>
    private static bool HasSamePosition(RecordedScreenElement before, RecordedScreenElement after) =>
        before.Description == after.Description
        && Vector2.Distance(before.ScreenArea.Center, after.ScreenArea.Center) < RoundingGridSize
        && Vector2.Distance(before.ScreenArea.Size, after.ScreenArea.Size) < RoundingGridSize;

    /// <summary>
    /// Returns the bar just for the picture that fills it. Its frame or caption counts as an
    /// ordinary element.
    /// </summary>
    private static ProgressBarBase? FindProgressBar(VisibleElement element) =>
        element.DrawnComponent.Node.GetComponentInParents<ProgressBarBase>() is { } bar && bar.FillImage == element.DrawnComponent
            ? bar
            : null;

    private readonly record struct RecordedScreenElement(string Description, string Animation, Rect ScreenArea, float NumberOrProgress);

    /// <summary>
    /// The number stays outside the text, so a change of it can be reported as "more" or "less" for
    /// a paired line.
    /// </summary>
    private readonly record struct RecordedLine(string Text, float NumberOrProgress = 0);

    /// <summary>
    /// Halves are rounded to the even number: 45 units become 2 and 75 units also become 2.
    /// </summary>
    private static int ConvertToGridUnits(float length) => (int)MathF.Round(length / RoundingGridSize);

    /// <summary>
    /// The groups are x, y and an optional width and height. The match must reach the end of the
    /// line, so numbers earlier in the text are ignored.
    /// </summary>
    [GeneratedRegex(@" (-?\d+),(-?\d+)(?: (\d+)x(\d+))?$")]
    private static partial Regex PositionAtLineEndRegex();
}
