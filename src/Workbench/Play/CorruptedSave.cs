using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// Spoils single values of a save, as a failing disk or another version of the game would leave them. Here the store is one document, in
/// which each record lies unpacked under its key.
/// </summary>
public static partial class CorruptedSave
{
    public const string Player = JsonUtils.CompressedPrefix + MasterController.KeyDefaultBoardLabel;

    /// <param name="Path">Where in the store, such as "enc_BoardController.User".</param>
    /// <param name="Value">What stands there afterwards, as JSON.</param>
    public readonly record struct Change(string Path, string Value);

    private static readonly string[] Strangers = ["null", "{\"Stars\":5}", "[7]", "\"spoilt\"", "4000000000000000000", "-2147483648"];

    /// <summary>The values that every change must leave alone.</summary>
    public static readonly string[] Purse = [$"{Player}.User.Level", $"{Player}.User.Coin", $"{Player}.User.Gem"];

    public static JObject Read(string folder, string file = Store.FileName)
    {
        var store = JObject.Parse(File.ReadAllText($"{folder}/{file}"));
        foreach (var entry in store.Properties())
            entry.Value = Unpack(entry.Name, (string)entry.Value!);
        return store;
    }

    public static void Write(string folder, string file, JObject store)
    {
        var packed = new JObject(store.Properties().Select(entry => new JProperty(entry.Name, Pack(entry.Name, entry.Value))));
        File.WriteAllText($"{folder}/{file}", packed.ToString());
    }

    /// <summary>For each kind of object and list that it is null, and for each kind of plain value all that it should not be.</summary>
    public static List<Change> Possible(JObject store, Random chance) =>
        [
            .. store
                .Descendants()
                .Where(token => token is not JProperty)
                // A plain copy is only read when there is no other.
                .Where(token => !store.ContainsKey(JsonUtils.CompressedPrefix + token.Path.Split('.', '[')[0]))
                .GroupBy(token => Index.Replace(token.Path, "[]"), (_, alike) => alike.ElementAt(chance.Next(alike.Count())))
                .Where(token => !Purse.Contains(token.Path) && token.Path != Player && token.Path != $"{Player}.User")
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
            var store = Read(folder, file);
            // A change may take the place of a later one away.
            foreach (var change in changes)
                store.SelectToken(change.Path)?.Replace(JToken.Parse(change.Value));
            Write(folder, file, store);
        }
    }

    private static JToken Unpack(string key, string text) =>
        key.StartsWith(JsonUtils.CompressedPrefix) ? JToken.Parse(JsonUtils.Decompress(text))
        : text is ['{' or '[', ..] ? JToken.Parse(text)
        : text;

    private static string? Pack(string key, JToken value) =>
        key.StartsWith(JsonUtils.CompressedPrefix) ? JsonUtils.Compress(value.ToString())
        : value is JContainer ? value.ToString(Formatting.None)
        : (string?)value;

    [GeneratedRegex(@"\[[^\]]*\]")]
    private static partial Regex Index { get; }
}
