using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Spoils single values of a saved record, as a failing disk or another version of the game would leave them.</summary>
public static partial class SpoiltSave
{
    private const string Key = JsonUtils.EncryptedPrefix + MasterController.KeyDefaultBoardLabel;

    /// <param name="Path">Where in the record.</param>
    /// <param name="Value">What stands there afterwards, as JSON.</param>
    public readonly record struct Change(string Path, string Value);

    private static readonly string[] Strangers = ["null", "{\"Stars\":5}", "[7]", "\"spoilt\"", "4000000000000000000", "-2147483648"];

    /// <summary>The values that every change must leave alone.</summary>
    public static readonly string[] Purse = ["User.Level", "User.Coin", "User.Gem"];

    public static JObject Read(string folder, string file = Store.FileName) =>
        JObject.Parse(JsonUtils.GzipDecompress((string)JObject.Parse(File.ReadAllText($"{folder}/{file}"))[Key]!));

    /// <summary>For each kind of object and list that it is null, and for each kind of plain value all that it should not be.</summary>
    public static List<Change> Possible(JObject record, Random chance) =>
        [
            .. record
                .Descendants()
                .Where(token => token is not JProperty)
                .GroupBy(token => Index.Replace(token.Path, "[]"), (_, alike) => alike.ElementAt(chance.Next(alike.Count())))
                .Where(token => !Purse.Contains(token.Path) && token.Path != "User")
                .SelectMany(token =>
                    token is JContainer
                        ? [new Change(token.Path, "null"), new Change(token.Path, token is JArray ? "{\"Stars\":5}" : "[7]")]
                        : Strangers.Select(value => new Change(token.Path, value))
                ),
        ];

    public static void Apply(string folder, IReadOnlyCollection<Change> changes, bool bothCopies)
    {
        foreach (var file in bothCopies ? new[] { Store.FileName, Store.LastGoodFileName } : [Store.FileName])
        {
            var record = Read(folder, file);
            // A change may take the place of a later one away.
            foreach (var change in changes)
                record.SelectToken(change.Path)?.Replace(JToken.Parse(change.Value));
            Write(folder, file, record);
        }
    }

    public static void Write(string folder, string file, JObject record)
    {
        var store = JObject.Parse(File.ReadAllText($"{folder}/{file}"));
        store[Key] = JsonUtils.GzipCompress(record.ToString());
        File.WriteAllText($"{folder}/{file}", store.ToString());
    }

    [GeneratedRegex(@"\[[^\]]*\]")]
    private static partial Regex Index { get; }
}
