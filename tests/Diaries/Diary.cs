using System.Text.RegularExpressions;

namespace Tests.DiariesTests;

/// <summary>
/// Keeps what a player sees, hears and has while she plays a passage, and what is reported of it, so that nothing of it changes
/// unnoticed. Of a number only its size is kept, so that a designer is free to change it a little.
/// </summary>
internal sealed partial class Diary
{
    private readonly HeadlessGame _game;
    private readonly bool _hasItems,
        _hasClips;
    private readonly StringWriter _text = new();
    private readonly SaveDiff _saved = new();

    /// <param name="hasItems">Whoever plays by a script has laid the items of the board herself.</param>
    /// <param name="hasClips">Where figures are the show, also what each of them plays once.</param>
    public Diary(HeadlessGame game, bool hasItems = false, bool hasClips = false)
    {
        (_game, _hasItems, _hasClips) = (game, hasItems, hasClips);
        game.FrameCompleted += Glance;
    }

    /// <summary>What has come up, and what has happened since the last entry.</summary>
    public void Write(string moment)
    {
        _text.WriteLine($"# {moment}");
        See();
        WriteHappened();
    }

    /// <summary>What is not as it was when she saw it last, and no entry at all if nothing is.</summary>
    public void WriteChanges(string moment)
    {
        var text = _text.GetStringBuilder();
        var start = text.Length;
        _text.WriteLine($"# {moment}");
        var end = See() ? text.Length : start;
        WriteHappened();
        text.Length = end;
    }

    /// <summary>After a start: without what it shows and reports each time.</summary>
    public void WriteNews(string moment)
    {
        var text = _text.GetStringBuilder();
        var (start, known) = (text.Length, text.ToString().Split('\n').ToHashSet());
        Write(moment);
        var lines = text.ToString(start, text.Length - start).Split('\n');
        text.Length = start;
        _text.Write(
            string.Join(
                '\n',
                lines.Where(line => line == "" || (IsSight().IsMatch(line) || !known.Contains(line)) && !IsOfStart().IsMatch(line))
            )
        );
    }

    [GeneratedRegex("^(#|  [-+] |  sees )")]
    private static partial Regex IsSight();

    [GeneratedRegex("^  (passed|moves|waits|saved (Analytics|vesk))|_summary ")]
    private static partial Regex IsOfStart();

    private void WriteHappened()
    {
        WritePassing();
        WriteMotion();
        WriteEach("heard", _game.TakePlayedSounds());
        WriteEach("reported", Transcript.DescribeReports(_game.Journal?.TakeNewEntries() ?? []));
        foreach (var record in _saved.TakeChanges())
            _text.WriteLine($"  {record}");
        WriteUnsaved();
    }

    public void Note(string line) => _text.WriteLine($"  {line}");

    /// <summary>Leaves out what there is already, and what has happened so far.</summary>
    public void Skip()
    {
        Write("");
        _text.GetStringBuilder().Clear();
    }

    /// <inheritdoc cref="Compare(string, string)"/>
    public void Compare(string name) => Compare(name, _text.ToString());

    /// <exception cref="Xunit.Sdk.XunitException">Something is not as it was when somebody last read it.</exception>
    public static void Compare(string name, string now)
    {
        var folder = Path.Combine(AppContext.BaseDirectory, "Diaries");
        var before = Path.Combine(folder, $"{name}.txt");
        var lines = File.Exists(before) ? File.ReadAllText(before) : "";
        // Windows ends a line by two letters.
        var (old, recent) = (lines.Split('\n'), now.ReplaceLineEndings("\n").Split('\n'));
        var same = old.Zip(recent).TakeWhile(pair => IsSame(pair.First, pair.Second)).Count();
        var written = Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "now")).FullName, $"{name}.txt");
        if (same == old.Length && same == recent.Length)
        {
            File.Delete(written);
            return;
        }
        // A place that has moved so little that it passes is no change, and stays as it was recorded.
        var gone = old.Except(recent).ToList();
        File.WriteAllText(
            written,
            string.Join('\n', recent.Select(line => old.Contains(line) ? line : gone.Find(other => IsSame(other, line)) ?? line))
        );
        Assert.Fail(
            $"The scenario {name} differs from line {same + 1} on. Expected:\n{string.Join('\n', old.Skip(same).Take(4))}\nActual:\n"
                + $"{string.Join('\n', recent.Skip(same).Take(4))}\nIf the change is intended, copy {written} to tests/Diaries."
        );
    }

    private void WriteEach(string what, IEnumerable<string> lines)
    {
        foreach (var line in lines.Distinct())
            _text.WriteLine($"  {what} {line}");
    }

    internal static string Plain(string text) => Number().Replace(text, "0").Replace("\n", " ");

    /// <summary>With 1, 10, 100... in place of the numbers.</summary>
    private static string Rough(string text) =>
        Number()
            .Replace(text, number =>
                number.Value.Replace(",", "").Split('.', ':')[0].TrimStart('0') is { Length: > 0 } digits
                    ? "1".PadRight(digits.Length, '0')
                    : "0"
            )
            .Replace("\n", " ");

    // Codes have letters, too.
    [GeneratedRegex(@"\b[0-9a-f]{12,}\b|\d+([.,:]\d+)*")]
    private static partial Regex Number();
}
