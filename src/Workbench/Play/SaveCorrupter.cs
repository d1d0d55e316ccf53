using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Corrupts single values of a save, as a failing disk or another version of the game might.</summary>
public static class SaveCorrupter
{
    public const string PlayerSaveEntryName = StoredSaves.CompressedSaveKeyPrefix + SaveKeys.Player;

    /// <param name="JsonPath">The path in the save file, such as "enc_BoardController.User".</param>
    /// <param name="NewValue">The new value as JSON.</param>
    public readonly record struct ValueChange(string JsonPath, string NewValue);

    private static readonly string[] InvalidValues = ["null", "{\"Stars\":5}", "[7]", "\"spoilt\"", "4000000000000000000", "-2147483648"];

    /// <summary>Values that no change may overwrite, because the test compares them.</summary>
    public static readonly string[] NeverCorruptedJsonPaths =
    [
        $"{PlayerSaveEntryName}.User.Level",
        $"{PlayerSaveEntryName}.User.Coin",
        $"{PlayerSaveEntryName}.User.Gem",
    ];

    public static JObject ReadSaveFile(string folder, string file = KeyValueStore.FileName)
    {
        var store = JObject.Parse(File.ReadAllText($"{folder}/{file}"));
        foreach (var entry in store.Properties())
            entry.Value = ParseSavedValue(entry.Name, (string)entry.Value!);
        return store;
    }

    public static void WriteSaveFile(string folder, string file, JObject store)
    {
        var packed = new JObject(store.Properties().Select(entry => new JProperty(entry.Name, FormatSavedValue(entry.Name, entry.Value))));
        File.WriteAllText($"{folder}/{file}", packed.ToString());
    }

    /// <summary>Returns possible changes: null, wrong types and invalid values. Of all entries of a list, only one is changed.</summary>
    public static List<ValueChange> GetCorruptingChanges(JObject store, Random random)
    {
        var tokens = store.Descendants().Where(token => token is not JProperty && !IsIgnoredByGame(token));
        List<ValueChange> changes = [];
        foreach (var similarTokens in tokens.GroupBy(token => SaveDiff.ListIndexRegex().Replace(token.Path, "[]")))
        {
            var token = similarTokens.ElementAt(random.Next(similarTokens.Count()));
            var wouldOverwriteProtectedValue = Array.Exists(NeverCorruptedJsonPaths, path =>
                path == token.Path || path.StartsWith($"{token.Path}.")
            );
            if (wouldOverwriteProtectedValue)
                continue;
            string[] invalidValues = token switch
            {
                JArray => ["null", "{\"Stars\":5}"],
                JObject => ["null", "[7]"],
                _ => InvalidValues,
            };
            changes.AddRange(invalidValues.Select(value => new ValueChange(token.Path, value)));
        }
        return changes;

        // If a record is saved both compressed and uncompressed, the game ignores the uncompressed copy.
        bool IsIgnoredByGame(JToken token)
        {
            var recordKey = token.Path.Split('.', '[')[0];
            return store.ContainsKey(StoredSaves.CompressedSaveKeyPrefix + recordKey);
        }
    }

    public static void ApplyChanges(string folder, IReadOnlyCollection<ValueChange> changes, bool alsoChangeBackup)
    {
        string[] files = alsoChangeBackup ? [KeyValueStore.FileName, KeyValueStore.PreviousFileName] : [KeyValueStore.FileName];
        foreach (var file in files)
        {
            var store = ReadSaveFile(folder, file);
            // An earlier change may have removed the path of a later one.
            foreach (var change in changes)
                store.SelectToken(change.JsonPath)?.Replace(JToken.Parse(change.NewValue));
            WriteSaveFile(folder, file, store);
        }
    }

    private static JToken ParseSavedValue(string key, string text) =>
        key.StartsWith(StoredSaves.CompressedSaveKeyPrefix) ? JToken.Parse(JsonUtils.Decompress(text))
        : text is ['{' or '[', ..] ? JToken.Parse(text)
        : text;

    private static string? FormatSavedValue(string key, JToken value) =>
        key.StartsWith(StoredSaves.CompressedSaveKeyPrefix) ? JsonUtils.Compress(value.ToString())
        : value is JContainer ? value.ToString(Formatting.None)
        : (string?)value;
}
