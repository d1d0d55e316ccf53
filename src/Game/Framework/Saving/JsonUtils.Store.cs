using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Tavrel;

// Saved records and simple values in the key-value store.
public static partial class JsonUtils
{
    public const string DpDeveloperLogs = "zq_developer_logs";
    public const string KeyDPEditorEntity = "zq_developer_editor_entity";
    public const string DpCustomInteger = "zq_developer_custom_integer";
    public const string DpCustomFloat1 = "zq_developer_custom_float_1";
    public const string DpCustomFloat2 = "zq_developer_custom_float_2";
    public const string DpLocalDateOffset = "zq_local_date_offset";
    public const string DpRemoteDateOffset = "zq_remote_date_offset";
    public const string KeyFirstSceneLoadTime = "first_scene_load_time";

    /// <summary>A record's compressed copy lives under this prefix and the record's key.</summary>
    public const string EncryptedPrefix = "enc_";

    /// <summary>The saved record: its compressed copy, else that of one flush earlier, else its plain copy, else nothing.</summary>
    /// <param name="key">The key of the plain copy.</param>
    public static T? Load<T>(string key)
        where T : class => RecordCompletion.Of(Load<T>(key, _ => true, record => record != null, null, null, out _));

    /// <param name="key">The key of the plain copy.</param>
    /// <param name="isWhole">Tells a copy that is well-formed but lacks something, which then counts as damaged.</param>
    /// <param name="isOfUse">Tells whether a damaged copy, read without what cannot be read, still beats the very first save.</param>
    /// <param name="newPart">
    /// Makes what holds the place of all that cannot be read, where the reader's constructor is not enough. Without it a text that is cut
    /// off is worth nothing.
    /// </param>
    /// <param name="findHoles">Tells what the newest copy lacks, if that is all that is wrong with it; the copy before it may know.</param>
    /// <param name="source">Which copy it was.</param>
    public static T? Load<T>(
        string key,
        Predicate<T?> isWhole,
        Predicate<T?> isOfUse,
        Func<Type, object?>? newPart,
        Func<T, List<string>>? findHoles,
        out SaveCopy source
    )
    {
        var skipped = 0;
        T? ReadRest(string json) => ReadWhatCanBeRead<T>(json, newPart, out skipped);

        source = SaveCopy.Newest;
        var compressedKey = EncryptedPrefix + key;
        if (DataSaveWrapper.HasKey(compressedKey))
        {
            if (TryReadCompressed(key, GetString(compressedKey), isWhole, Read<T>, out var record))
                return record;
            // The next saves overwrite every copy, and a newer version of the game or support may still read this one.
            Store.KeepAside();
            source = SaveCopy.Older;
            List<string> copies = [GetString(compressedKey), .. Store.GetOlderValues(compressedKey)];
            foreach (var older in copies.Skip(1))
            {
                if (!TryReadCompressed(key, older, isWhole, Read<T>, out record))
                    continue;
                if (findHoles != null && FillHoles(copies[0], older, findHoles) is { } filled)
                {
                    source = SaveCopy.Incomplete;
                    SaveString(compressedKey, GzipCompress(filled), false);
                    return Read<T>(filled);
                }
                // Or the next flush would put the damaged copy in the place of this last good one.
                SaveString(compressedKey, older, false);
                return record;
            }
            foreach (var copy in copies)
            {
                if (!TryReadCompressed(key, copy, isOfUse, ReadRest, out record))
                    continue;
                source = skipped > 0 || copy != copies[0] ? SaveCopy.Partial : SaveCopy.Incomplete;
                return record;
            }
        }

        if (!DataSaveWrapper.HasKey(key))
            return default;
        var json = GetString(key);
        // A record that was taken away, as when an account is unlinked, and none that is damaged.
        if (json == "" && source == SaveCopy.Newest)
            return default;
        try
        {
            if (Read<T>(json) is var plain && isWhole(plain))
                return plain;
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while saving {key} \nMessage: {e}");
        }
        try
        {
            var rest = ReadRest(json);
            source = skipped > 0 || source != SaveCopy.Newest ? SaveCopy.Partial : SaveCopy.Incomplete;
            return isOfUse(rest) ? rest : default;
        }
        catch (JsonException)
        {
            source = SaveCopy.Partial;
            return default;
        }
    }

    /// <summary>Whether this version of the game would save all that the newest copy holds.</summary>
    public static bool KnowsAllOf<T>(string key)
    {
        try
        {
            var json = DataSaveWrapper.HasKey(EncryptedPrefix + key) ? GzipDecompress(GetString(EncryptedPrefix + key)) : GetString(key);
            JsonConvert.DeserializeObject<T>(
                json,
                new JsonSerializerSettings(Settings) { MissingMemberHandling = MissingMemberHandling.Error }
            );
            return true;
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidDataException)
        {
            LogManager.LogAll($"Not all of {key} is known: {e.Message}");
            return false;
        }
    }

    public static int GetInt(string key) => DataSaveWrapper.GetInt(key);

    public static float GetFloat(string key) => DataSaveWrapper.GetFloat(key);

    public static string GetString(string key) => DataSaveWrapper.GetString(key);

    public static void SaveString(string key, string value, bool writeDisc) => DataSaveWrapper.SetStringAsync(key, value, writeDisc);

    public static void SaveInt(string key, int value, bool writeDisc) => DataSaveWrapper.SetIntAsync(key, value, writeDisc);

    public static void SaveFloat(string key, float value, bool writeDisc) => DataSaveWrapper.SetFloatAsync(key, value, writeDisc);

    public static void DeleteKey(string key) => DataSaveWrapper.DeleteKey(key);

    /// <summary>Replaces a record on disk at once. The lock keeps background saves out until the next start.</summary>
    public static void SaveStringAndForceLocalPrefsToWrite(string key, string value, bool lockSave)
    {
        if (lockSave)
            SetAsyncSaveLocked(true);
        // Loading prefers the compressed copy, so an old one must not outlive the record it was made from.
        DeleteKey(EncryptedPrefix + key);
        SaveString(key, value, true);
    }

    private static bool TryReadCompressed<T>(string key, string compressed, Predicate<T?> isGood, Func<string, T?> read, out T? record)
    {
        try
        {
            var json = GzipDecompress(compressed);
            record = json.Length > 0 ? read(json) : throw new InvalidDataException("It is empty.");
            return isGood(record) ? true : throw new InvalidDataException("It is incomplete.");
        }
        catch (Exception e)
        {
            LogManager.LogWarningAll($"A compressed copy of {key} is damaged, falling back to an older one: {e.Message}");
            record = default;
            return false;
        }
    }

    /// <summary>The newest copy, with what an older one holds where it has a hole; nothing if more is wrong with it.</summary>
    private static string? FillHoles<T>(string newest, string older, Func<T, List<string>> findHoles)
    {
        try
        {
            var json = GzipDecompress(newest);
            if (Read<T>(json) is not { } record || findHoles(record) is not { Count: > 0 } holes)
                return null;
            var (filled, before) = (Read<JToken>(json)!, Read<JToken>(GzipDecompress(older))!);
            foreach (var hole in holes)
                FillHole(filled, before, hole.TrimStart('.'));
            LogManager.LogWarningAll($"An older copy fills the holes of the newest: {string.Join(", ", holes)}");
            return filled.ToString(Formatting.None);
        }
        catch (Exception e) when (e is JsonException or FormatException or InvalidDataException)
        {
            return null;
        }
    }

    private static void FillHole(JToken filled, JToken before, string path)
    {
        if (before.SelectToken(path) is not { Type: not JTokenType.Null } known)
            return;
        if (filled.SelectToken(path) is not { } hole)
            (filled.SelectToken(path[..Math.Max(0, path.LastIndexOf('.'))]) as JObject)?[path[(path.LastIndexOf('.') + 1)..]] = known;
        // An entry is known by its place only while none has come or gone.
        else if (hole.Parent is not JArray list || known.Parent is JArray { Count: var count } && count == list.Count)
            hole.Replace(known);
    }

    /// <summary>
    /// For a record with which the game cannot start: puts the next older copy in its place, which the next <see cref="Load{T}(string)"/>
    /// then finds. When there is none left, the first one comes back and the answer is no.
    /// </summary>
    public static bool TryOlderCopy(string key)
    {
        var compressedKey = EncryptedPrefix + key;
        if (!DataSaveWrapper.HasKey(compressedKey))
            return false;
        Store.KeepAside();
        _data.UnplayableCopies.Add(GetString(compressedKey));
        var next = Store.GetOlderValues(compressedKey).FirstOrDefault(copy => !_data.UnplayableCopies.Contains(copy));
        SaveString(compressedKey, next ?? _data.UnplayableCopies[0], false);
        return next != null;
    }

    /// <summary>
    /// Leaves out each value that cannot be read, and keeps all others. The text reader itself would lose its way behind a value of
    /// another kind, so the text is taken apart first, unless it is cut off.
    /// </summary>
    private static T? ReadWhatCanBeRead<T>(string json, Func<Type, object?>? newPart, out int skipped)
    {
        const int Patience = 1000;
        var count = 0;
        var settings = new JsonSerializerSettings(Settings)
        {
            ContractResolver = new NewParts(newPart),
            Error = (_, error) =>
            {
                LogManager.LogWarningAll($"Left out: {error.ErrorContext.Path}: {error.ErrorContext.Error.Message}");
                error.ErrorContext.Handled = ++count < Patience;
            },
        };
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None };
        try
        {
            return JToken.ReadFrom(reader).ToObject<T>(JsonSerializer.Create(settings));
        }
        catch (JsonReaderException) when (newPart != null)
        {
            count++;
            return JsonConvert.DeserializeObject<T>(json, settings);
        }
        finally
        {
            skipped = count;
        }
    }

    private sealed class NewParts(Func<Type, object?>? make) : DefaultContractResolver
    {
        protected override JsonObjectContract CreateObjectContract(Type type)
        {
            var contract = base.CreateObjectContract(type);
            if (contract.DefaultCreator is { } asUsual)
                contract.DefaultCreator = () => make?.Invoke(type) ?? asUsual();
            return contract;
        }
    }
}

/// <summary>Which copy of a record was read.</summary>
public enum SaveCopy
{
    Newest,
    Older,

    /// <summary>Without what could not be read.</summary>
    Partial,

    /// <summary>The newest, in which something is missing; to a newer version of the game every record is like that.</summary>
    Incomplete,
}
