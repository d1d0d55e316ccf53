using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Names what has changed in the records on the disk.</summary>
public sealed partial class SaveDiff
{
    private const string PlayerKey = MasterController.MainBoardLabel;

    /// <summary>They change with time alone, or as the service of the configuration has them.</summary>
    [GeneratedRegex(
        @"^(BoardController\.(LastSaveTimestamp|BoardTask\.\w+Ms)|last_|first_|LevelAnalytics|vesk(sdk|_f)|Pending|UserProp|[0-9a-f]{32})"
    )]
    private static partial Regex IgnoredPathsRegex();

    [GeneratedRegex(@"\[[^\]]*\]")]
    internal static partial Regex ListIndexRegex();

    private Dictionary<string, string> _lastValues = [];

    /// <summary>Since this was last asked, a line for each record. Of a list that has grown or shrunk only its name is told.</summary>
    public IEnumerable<string> TakeChanges()
    {
        var before = _lastValues;
        var now = ReadSavedValues();
        _lastValues = now;
        if (before.Count == 0)
            return [];
        return now
            .Keys.Union(before.Keys)
            .Where(path => now.GetValueOrDefault(path) != before.GetValueOrDefault(path))
            .Select(path => DescribeChange(path, before.GetValueOrDefault(path), now.GetValueOrDefault(path)))
            .Where(change => !IgnoredPathsRegex().IsMatch(change))
            .Distinct()
            .Order(StringComparer.Ordinal)
            .GroupBy(change => change.Split('.')[0], change => change[(change.IndexOf('.') + 1)..])
            .Select(record => $"saved {record.Key}: {string.Join(' ', record)}");
    }

    private static string DescribeChange(string path, string? before, string? now)
    {
        if (path.StartsWith($"{PlayerKey}.Positions"))
            return $"{PlayerKey}.Positions";
        if (before == null || now == null)
            return path.Split('[')[0];
        return ListIndexRegex().Replace(path + DescribeValueChange(path, before, now), "");
    }

    /// <summary>More, less or none; or what a switch is now.</summary>
    private static string DescribeValueChange(string path, string before, string now)
    {
        if (RandomPathsRegex().IsMatch(path))
            return "";
        if (bool.TryParse(now, out var isOn))
            return isOn ? "=yes" : "=no";
        if (!double.TryParse(before, out var oldNumber) || !double.TryParse(now, out var newNumber))
            return "";
        if (newNumber == 0)
            return "=0";
        return newNumber > oldNumber ? "+" : "-";
    }

    /// <summary>Lists whose next entry takes the place of the last: what it says more or less of is up to the draw.</summary>
    [GeneratedRegex(
        @"\[.*(Goals|ItemInfo|SetID|Level|Reward|TaskType|Condition)|BotEntity|^\w+\.(BoardTask|SeenElseWhereItemList|RewardClaimable)"
    )]
    private static partial Regex RandomPathsRegex();

    private static Dictionary<string, string> ReadSavedValues()
    {
        Store.Flush();
        var text = DataFiles.ReadText(Store.FileName);
        if (text == null)
            return [];
        var store = JObject.Parse(text);
        var values = new Dictionary<string, string>();
        foreach (var (key, value) in store)
        {
            // Besides the compressed copy of a record its very first one stays.
            if (store.ContainsKey(JsonUtils.CompressedPrefix + key))
                continue;
            var isCompressed = key.StartsWith(JsonUtils.CompressedPrefix);
            var name = isCompressed ? key[JsonUtils.CompressedPrefix.Length..] : key;
            var record = isCompressed ? JsonUtils.Decompress($"{value}") : $"{value}";
            if (!record.StartsWith('{'))
            {
                values[name] = record;
                continue;
            }
            foreach (var member in JObject.Parse(record).Descendants().OfType<JValue>())
                values[$"{name}.{member.Path}"] = $"{member}";
        }
        return values;
    }
}
