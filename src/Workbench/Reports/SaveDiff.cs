using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Lists what has changed in the save file.</summary>
public sealed partial class SaveDiff
{
    /// <summary>Saved values that are ignored, because they change with time or with the downloaded configuration.</summary>
    [GeneratedRegex(
        @"^(BoardController\.(LastSaveTimestamp|BoardTask\.\w+Ms)|last_|first_|LevelAnalytics|vesk(sdk|_f)|Pending|UserProp|[0-9a-f]{32})"
    )]
    private static partial Regex PathsOfIgnoredValuesRegex();

    [GeneratedRegex(@"\[[^\]]*\]")]
    internal static partial Regex ListIndexRegex();

    private Dictionary<string, string> _valuesAtLastCall = [];

    /// <summary>
    /// Returns the changes since the last call, one line for each saved record. If a list has a different length, only its name is
    /// returned.
    /// </summary>
    public IEnumerable<string> GetChangesSinceLastCall()
    {
        var before = _valuesAtLastCall;
        var now = ReadSavedValues();
        _valuesAtLastCall = now;
        var isFirstCall = before.Count == 0;
        if (isFirstCall)
            return [];
        var changes = now
            .Keys.Union(before.Keys)
            .Where(path => now.GetValueOrDefault(path) != before.GetValueOrDefault(path))
            .Select(path => DescribeChange(path, before.GetValueOrDefault(path), now.GetValueOrDefault(path)))
            .Where(change => !PathsOfIgnoredValuesRegex().IsMatch(change))
            .Distinct()
            .Order(StringComparer.Ordinal);
        return changes
            .GroupBy(change => change.Split('.')[0])
            .Select(record => $"saved {record.Key}: {string.Join(' ', record.Select(GetPathInRecord))}");

        static string GetPathInRecord(string change) => change[(change.IndexOf('.') + 1)..];
    }

    private static string DescribeChange(string path, string? before, string? now)
    {
        if (path.StartsWith($"{SaveKeys.Player}.Positions"))
            return $"{SaveKeys.Player}.Positions";
        if (before == null || now == null)
            return path.Split('[')[0];
        return ListIndexRegex().Replace(path + DescribeValueChange(path, before, now), "");
    }

    /// <summary>Returns "+" or "-" if a number has grown or shrunk, "=0" if it is now 0, and "=yes" or "=no" for a boolean.</summary>
    private static string DescribeValueChange(string path, string before, string now)
    {
        if (PathsOfRandomValuesRegex().IsMatch(path))
            return "";
        if (bool.TryParse(now, out var isOn))
            return isOn ? "=yes" : "=no";
        if (!double.TryParse(before, out var oldNumber) || !double.TryParse(now, out var newNumber))
            return "";
        if (newNumber == 0)
            return "=0";
        return newNumber > oldNumber ? "+" : "-";
    }

    /// <summary>Values that depend on random choices, such as the next task in a list.</summary>
    [GeneratedRegex(
        @"\[.*(Goals|ItemInfo|SetID|Level|Reward|TaskType|Condition)|BotEntity|^\w+\.(BoardTask|SeenElseWhereItemList|RewardClaimable)"
    )]
    private static partial Regex PathsOfRandomValuesRegex();

    private static Dictionary<string, string> ReadSavedValues()
    {
        KeyValueStore.Flush();
        var text = PlayerDataFiles.ReadText(KeyValueStore.FileName);
        if (text == null)
            return [];
        var store = JObject.Parse(text);
        var values = new Dictionary<string, string>();
        foreach (var (key, value) in store)
        {
            // Old saves may contain an uncompressed copy beside the compressed record.
            var isObsoleteCopy = store.ContainsKey(StoredSaves.CompressedSaveKeyPrefix + key);
            if (isObsoleteCopy)
                continue;
            var isCompressed = key.StartsWith(StoredSaves.CompressedSaveKeyPrefix);
            var name = isCompressed ? key[StoredSaves.CompressedSaveKeyPrefix.Length..] : key;
            var record = isCompressed ? JsonUtils.Decompress($"{value}") : $"{value}";
            AddSavedValues(values, name, record);
        }
        return values;
    }

    private static void AddSavedValues(Dictionary<string, string> values, string name, string savedText)
    {
        if (!savedText.StartsWith('{'))
        {
            values[name] = savedText;
            return;
        }
        foreach (var member in JObject.Parse(savedText).Descendants().OfType<JValue>())
            values[$"{name}.{member.Path}"] = $"{member}";
    }
}
