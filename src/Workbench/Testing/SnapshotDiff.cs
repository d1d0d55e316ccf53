namespace Workbench;

/// <summary>A new caption at home is one change, though dozens of recorded passages tell of it.</summary>
internal static class SnapshotDiff
{
    /// <param name="snapshotFolder">Holds the recorded passages, and in "now" those that go differently.</param>
    /// <returns>Each line that has gone or come, with how often, the most frequent first.</returns>
    public static IEnumerable<string> FindChangedLines(string snapshotFolder)
    {
        var now = new DirectoryInfo(Path.Combine(snapshotFolder, "now"));
        if (!now.Exists)
            return [];
        return now.GetFiles("*.txt")
            .Where(file => File.Exists(Path.Combine(snapshotFolder, file.Name)))
            .SelectMany(file => CompareLines(ReadLines(Path.Combine(snapshotFolder, file.Name)), ReadLines(file.FullName)))
            .GroupBy(line => line)
            .OrderByDescending(line => line.Count())
            .Select(line => $"{line.Count(), 4} x {line.Key}");
    }

    /// <summary>A record's fields stand in one long line, and each may change by itself.</summary>
    private static string[] ReadLines(string file) => [.. File.ReadLines(file).SelectMany(SplitSavedFields)];

    private static IEnumerable<string> SplitSavedFields(string line)
    {
        var isSaved = line.TrimStart().StartsWith("saved ");
        if (isSaved && line.Split(": ") is [var record, var fields])
            return fields.Split(' ').Select(field => $"{record}: {field}");
        return [line];
    }

    private static IEnumerable<string> CompareLines(string[] before, string[] now) =>
        [
            .. FindUnmatchedLines(before, now).Select(line => $"gone {line.Trim()}"),
            .. FindUnmatchedLines(now, before).Select(line => $"new  {line.Trim()}"),
        ];

    private static List<string> FindUnmatchedLines(string[] lines, string[] others)
    {
        List<string> unmatchedLines = [.. lines];
        foreach (var line in others)
            unmatchedLines.Remove(line);
        return unmatchedLines;
    }
}
