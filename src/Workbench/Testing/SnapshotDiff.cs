namespace Workbench;

/// <summary>Summarizes changed snapshots, because a single change in the game can affect dozens of them.</summary>
internal static class SnapshotDiff
{
    /// <param name="snapshotFolder">The folder with the expected snapshots. Its subfolder "now" contains those that differ.</param>
    /// <returns>Each removed or added line with its number of occurrences, the most frequent first.</returns>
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

    /// <summary>Splits the fields of a saved record, which share one long line, so that each is compared separately.</summary>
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
