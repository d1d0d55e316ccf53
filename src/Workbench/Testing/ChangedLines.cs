namespace Workbench;

/// <summary>A new caption at home is one change, though dozens of recorded passages tell of it.</summary>
internal static class ChangedLines
{
    /// <param name="recordings">Holds the recorded passages, and in "now" those that go differently.</param>
    /// <returns>Each line that has gone or come, with how often, the most frequent first.</returns>
    public static IEnumerable<string> List(string recordings)
    {
        var now = new DirectoryInfo(Path.Combine(recordings, "now"));
        if (!now.Exists)
            return [];
        return now.GetFiles("*.txt")
            .Where(file => File.Exists(Path.Combine(recordings, file.Name)))
            .SelectMany(file => Compare(Read(Path.Combine(recordings, file.Name)), Read(file.FullName)))
            .GroupBy(line => line)
            .OrderByDescending(line => line.Count())
            .Select(line => $"{line.Count(), 4} x {line.Key}");
    }

    /// <summary>A record's fields stand in one long line, and each may change by itself.</summary>
    private static string[] Read(string file) =>
        [
            .. File.ReadLines(file)
                .SelectMany(line =>
                    line.TrimStart().StartsWith("saved ") && line.Split(": ") is [var record, var fields]
                        ? fields.Split(' ').Select(field => $"{record}: {field}")
                        : [line]
                ),
        ];

    private static IEnumerable<string> Compare(string[] before, string[] now) =>
        [.. Without(before, now).Select(line => $"gone {line.Trim()}"), .. Without(now, before).Select(line => $"new  {line.Trim()}")];

    private static List<string> Without(string[] lines, string[] others)
    {
        List<string> left = [.. lines];
        foreach (var line in others)
            left.Remove(line);
        return left;
    }
}
