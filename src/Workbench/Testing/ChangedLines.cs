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
            .SelectMany(file => Compare(File.ReadAllLines(Path.Combine(recordings, file.Name)), File.ReadAllLines(file.FullName)))
            .GroupBy(line => line)
            .OrderByDescending(line => line.Count())
            .Select(line => $"{line.Count(), 4} x {line.Key}");
    }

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
