using System.Text.RegularExpressions;

namespace Tests.DiariesTests;

/// <summary>
/// Records what the player sees and hears, and what is saved and reported, to compare it with an earlier version. Only the number of digits
/// of each value is recorded, so that designers can change values a little.
/// </summary>
internal sealed partial class SnapshotRecorder
{
    private readonly HeadlessGame _game;
    private readonly bool _recordsBoardItems,
        _recordsFigureClips;
    private readonly StringWriter _snapshotText = new();
    private readonly SaveDiff _saveDiff = new();

    /// <param name="hasItems">Whether to record the items on the board. Without a script that places them, they are random.</param>
    /// <param name="hasClips">Whether to record the animations that figures play once.</param>
    public SnapshotRecorder(HeadlessGame game, bool hasItems = false, bool hasClips = false)
    {
        (_game, _recordsBoardItems, _recordsFigureClips) = (game, hasItems, hasClips);
        game.FrameCompleted += OnFrameCompleted;
    }

    /// <summary>Adds an entry with everything that has changed since the last one.</summary>
    public void AddEntry(string entryTitle)
    {
        _snapshotText.WriteLine($"# {entryTitle}");
        TryRecordScreenChanges();
        WriteChangesSinceLastEntry();
    }

    public void AddEntryIfScreenChanged(string entryTitle)
    {
        var text = _snapshotText.GetStringBuilder();
        var start = text.Length;
        _snapshotText.WriteLine($"# {entryTitle}");
        var end = TryRecordScreenChanges() ? text.Length : start;
        WriteChangesSinceLastEntry();
        text.Length = end;
    }

    /// <summary>Leaves out the lines that appear after every start.</summary>
    public void AddEntryAfterGameStart(string entryTitle)
    {
        var text = _snapshotText.GetStringBuilder();
        var (start, known) = (text.Length, text.ToString().Split('\n').ToHashSet());
        AddEntry(entryTitle);
        var lines = text.ToString(start, text.Length - start).Split('\n');
        text.Length = start;
        _snapshotText.Write(
            string.Join(
                '\n',
                lines.Where(line =>
                    line == ""
                    || (ScreenChangeLineRegex().IsMatch(line) || !known.Contains(line)) && !LineIgnoredAfterGameStartRegex().IsMatch(line)
                )
            )
        );
    }

    [GeneratedRegex("^(#|  [-+] |  sees )")]
    private static partial Regex ScreenChangeLineRegex();

    [GeneratedRegex("^  (passed|moves|waits|saved (Analytics|vesk))|_summary ")]
    private static partial Regex LineIgnoredAfterGameStartRegex();

    private void WriteChangesSinceLastEntry()
    {
        WriteTemporaryVisuals();
        WriteMotion();
        WriteLines("heard", _game.GetSoundsSinceLastCall());
        WriteLines("reported", GameScriptResultWriter.DescribeReports(_game.AnalyticsReportJournal?.GetReportsSinceLastCall() ?? []));
        foreach (var record in _saveDiff.GetChangesSinceLastCall())
            _snapshotText.WriteLine($"  {record}");
        WriteUnsavedChanges();
    }

    public void AddLine(string line) => _snapshotText.WriteLine($"  {line}");

    /// <summary>Later entries contain only what changes from now on.</summary>
    public void DiscardEntries()
    {
        AddEntry("");
        _snapshotText.GetStringBuilder().Clear();
    }

    /// <inheritdoc cref="CompareWithRecordedSnapshot(string, string)"/>
    public void CompareWithRecordedSnapshot(string name) => CompareWithRecordedSnapshot(name, _snapshotText.ToString());

    /// <summary>If the snapshots differ, writes the new one to the folder "now" and fails.</summary>
    public static void CompareWithRecordedSnapshot(string name, string currentText)
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "Diaries");
        var before = Path.Combine(folder, $"{name}.txt");
        var lines = File.Exists(before) ? File.ReadAllText(before) : "";
        // On Windows, line breaks consist of two characters.
        var (old, recent) = (lines.Split('\n'), currentText.ReplaceLineEndings("\n").Split('\n'));
        var same = old.Zip(recent).TakeWhile(pair => AreLinesSimilar(pair.First, pair.Second)).Count();
        var written = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "now")).FullName, $"{name}.txt");
        if (same == old.Length && same == recent.Length)
        {
            File.Delete(written);
            return;
        }
        // Lines whose positions differ only a little keep their recorded text.
        var gone = old.Except(recent).ToList();
        File.WriteAllText(
            written,
            string.Join('\n', recent.Select(line => old.Contains(line) ? line : gone.Find(other => AreLinesSimilar(other, line)) ?? line))
        );
        Assert.Fail(
            $"The snapshot \"{name}\" has changed from line {same + 1} on. Expected:\n{string.Join('\n', old.Skip(same).Take(4))}\nActual:\n"
                + $"{string.Join('\n', recent.Skip(same).Take(4))}\nIf the change is intended, copy {written} to tests/Diaries."
        );
    }

    private void WriteLines(string linePrefix, IEnumerable<string> lines)
    {
        foreach (var line in lines.Distinct())
            _snapshotText.WriteLine($"  {linePrefix} {line}");
    }

    internal static string RemoveNumbers(string text) => NumberRegex().Replace(text, "0").Replace("\n", " ");

    /// <summary>Replaces each number by 1, 10, 100 and so on, depending on its number of digits.</summary>
    private static string RoundNumbers(string text) =>
        NumberRegex()
            .Replace(text, number =>
                number.Value.Replace(",", "").Split('.', ':')[0].TrimStart('0') is { Length: > 0 } digits
                    ? "1".PadRight(digits.Length, '0')
                    : "0"
            )
            .Replace("\n", " ");

    [GeneratedRegex(@"\b[0-9a-f]{12,}\b|\d+([.,:]\d+)*")]
    private static partial Regex NumberRegex();
}
