using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Names the parts of the player's record that have changed in the store.</summary>
internal sealed partial class SavedChanges
{
    private const string Key = JsonUtils.EncryptedPrefix + MasterController.KeyDefaultBoardLabel;

    /// <summary>They change with every save.</summary>
    private static readonly string[] Clocks =
    [
        nameof(BoardEntity.LastSaveTimestamp),
        $"{nameof(BoardEntity.BoardTask)}.{nameof(BoardTaskEntity.BoardTimeTrackingStartMs)}",
        $"{nameof(BoardEntity.BoardTask)}.{nameof(BoardTaskEntity.CurrentLevelBoardTimeMs)}",
    ];

    private Dictionary<string, string> _known = [];

    /// <summary>Since this was last asked, in alphabetical order. Of a list that has grown or shrunk only its name is told.</summary>
    public IEnumerable<string> Take()
    {
        var (before, now) = (_known, Read());
        _known = now;
        if (before.Count == 0)
            return [];
        return now
            .Keys.Union(before.Keys)
            .Where(path => now.GetValueOrDefault(path) != before.GetValueOrDefault(path))
            .Select(path => now.ContainsKey(path) && before.ContainsKey(path) ? path : path.Split('[')[0])
            .Select(path => path.StartsWith(nameof(BoardEntity.Positions)) ? nameof(BoardEntity.Positions) : Place().Replace(path, ""))
            .Except(Clocks)
            .Distinct()
            .Order(StringComparer.Ordinal);
    }

    private static Dictionary<string, string> Read() =>
        Store.GetString(Key) is { Length: > 0 } record
            ? JObject
                .Parse(JsonUtils.GzipDecompress(record))
                .Descendants()
                .OfType<JValue>()
                .ToDictionary(value => value.Path, value => $"{value}")
            : [];

    [GeneratedRegex(@"\[[^\]]*\]")]
    private static partial Regex Place();
}
