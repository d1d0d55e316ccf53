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
        var (before, now) = (_lastValues, ReadSavedValues());
        _lastValues = now;
        if (before.Count == 0)
            return [];
        return now
            .Keys.Union(before.Keys)
            .Where(path => now.GetValueOrDefault(path) != before.GetValueOrDefault(path))
            .Select(path =>
                now.ContainsKey(path) && before.ContainsKey(path)
                    ? path + DescribeChange(path, before[path], now[path])
                    : path.Split('[')[0]
            )
            .Select(path => path.StartsWith($"{PlayerKey}.Positions") ? $"{PlayerKey}.Positions" : ListIndexRegex().Replace(path, ""))
            .Where(path => !IgnoredPathsRegex().IsMatch(path))
            .Distinct()
            .Order(StringComparer.Ordinal)
            .GroupBy(path => path.Split('.')[0], path => path[(path.IndexOf('.') + 1)..])
            .Select(record => $"saved {record.Key}: {string.Join(' ', record)}");
    }

    /// <summary>More, less or none; or what a switch is now.</summary>
    private static string DescribeChange(string path, string before, string now) =>
        RandomPathsRegex().IsMatch(path) ? ""
        : bool.TryParse(now, out var isOn) ? (isOn ? "=yes" : "=no")
        : !double.TryParse(before, out var old) || !double.TryParse(now, out var recent) ? ""
        : recent == 0 ? "=0"
        : recent > old ? "+"
        : "-";

    /// <summary>Lists whose next entry takes the place of the last: what it says more or less of is up to the draw.</summary>
    [GeneratedRegex(
        @"\[.*(Goals|ItemInfo|SetID|Level|Reward|TaskType|Condition)|BotEntity|^\w+\.(BoardTask|SeenElseWhereItemList|RewardClaimable)"
    )]
    private static partial Regex RandomPathsRegex();

    private static Dictionary<string, string> ReadSavedValues()
    {
        Store.Flush();
        if (DataFiles.ReadText(Store.FileName) is not { } text)
            return [];
        var store = JObject.Parse(text);
        var values = new Dictionary<string, string>();
        foreach (var (key, value) in store)
        {
            // Besides the compressed copy of a record its very first one stays.
            if (store.ContainsKey(JsonUtils.CompressedPrefix + key))
                continue;
            var (name, record) = key.StartsWith(JsonUtils.CompressedPrefix)
                ? (key[JsonUtils.CompressedPrefix.Length..], JsonUtils.Decompress($"{value}"))
                : (key, $"{value}");
            if (!record.StartsWith('{'))
                values[name] = record;
            else
                foreach (var part in JObject.Parse(record).Descendants().OfType<JValue>())
                    values[$"{name}.{part.Path}"] = $"{part}";
        }
        return values;
    }
}
