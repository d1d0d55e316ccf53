namespace Workbench;

/// <summary>Summarizes changed snapshots.</summary>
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
            .SelectMany(file => CompareLines(ReadSnapshotLines(Path.Combine(snapshotFolder, file.Name)), ReadSnapshotLines(file.FullName)))
            .GroupBy(line => line)
            .OrderByDescending(line => line.Count())
            .Select(line => $"{line.Count(), 4} x {line.Key}");
    }

    /// <summary>The fields of a saved record share one long line, which is split so that each field is compared separately.</summary>
    private static string[] ReadSnapshotLines(string file) => [.. File.ReadLines(file).SelectMany(SplitLineBySavedField)];

    private static IEnumerable<string> SplitLineBySavedField(string line)
    {
        var isSaved = line.TrimStart().StartsWith("saved ");
        if (isSaved && line.Split(": ") is [var record, var fields])
            return fields.Split(' ').Select(field => $"{record}: {field}");
        return [line];
    }

    private static IEnumerable<string> CompareLines(string[] oldLines, string[] newLines) =>
        [
            .. FindLinesMissingInOther(oldLines, newLines).Select(line => $"gone {line.Trim()}"),
            .. FindLinesMissingInOther(newLines, oldLines).Select(line => $"new  {line.Trim()}"),
        ];

    private static List<string> FindLinesMissingInOther(string[] lines, string[] otherLines)
    {
        List<string> unmatchedLines = [.. lines];
        foreach (var line in otherLines)
            unmatchedLines.Remove(line);
        return unmatchedLines;
    }
}
