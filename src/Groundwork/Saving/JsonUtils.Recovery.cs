using System.IO.Compression;
using System.Text;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Groundwork;

// What can still be made of a damaged copy.
public static partial class JsonUtils
{
    private static bool TryReadCompressed<T>(
        string key,
        string compressed,
        Func<string, string> unpack,
        Predicate<T?> isGood,
        Func<string, T?> read,
        out T? record
    )
    {
        try
        {
            var json = unpack(compressed);
            record = json.Length > 0 ? read(json) : throw new InvalidDataException("It is empty.");
            return isGood(record) ? true : throw new InvalidDataException("It is incomplete.");
        }
        catch (Exception e)
        {
            LogManager.LogWarningAlways($"A compressed copy of {key} is damaged, falling back to an older one: {e.Message}");
            record = default;
            return false;
        }
    }

    /// <summary>As <see cref="Decompress"/>, up to the damage.</summary>
    private static string DecompressUndamagedStart(string compressedText)
    {
        var letters = string.Concat(compressedText.TakeWhile(letter => char.IsAsciiLetterOrDigit(letter) || letter is '+' or '/'));
        // Base64 comes in fours, and nothing is read behind the end of a whole text.
        using var packed = new MemoryStream(Convert.FromBase64String(letters.PadRight((letters.Length + 3) / 4 * 4, 'A')));
        using var unpacked = new DeflateStream(packed, CompressionMode.Decompress);
        List<byte> start = [];
        try
        {
            // One by one, for a failure takes along all that is asked for at once.
            while (unpacked.ReadByte() is >= 0 and var next)
                start.Add((byte)next);
        }
        catch (InvalidDataException)
        {
            // The rest is lost.
        }
        return Encoding.UTF8.GetString([.. start]);
    }

    /// <summary>The newest copy, with what an older one holds where it has a hole; nothing if more is wrong with it.</summary>
    private static string? FillMissingValues<T>(string newest, string older, SaveRecovery<T> rescue)
        where T : class
    {
        try
        {
            var json = Decompress(newest);
            if (DeserializeOrThrow<T>(json) is not { } record || rescue.FindMissingValues(record) is not { Count: > 0 } holes)
                return null;
            var (filled, before) = (DeserializeOrThrow<JToken>(json)!, DeserializeOrThrow<JToken>(Decompress(older))!);
            foreach (var hole in holes)
                FillMissingValue(filled, before, hole.TrimStart('.'));
            LogManager.LogWarningAlways($"An older copy fills the holes of the newest: {string.Join(", ", holes)}");
            return filled.ToString(Formatting.None);
        }
        catch (Exception)
        {
            // The older one is good as it is.
            return null;
        }
    }

    private static void FillMissingValue(JToken filled, JToken before, string path)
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
    /// <param name="key">Of the plain copy.</param>
    /// <param name="unplayable">The copies that were tried so far.</param>
    public static bool TryRestoreOlderCopy(string key, List<string> unplayable)
    {
        var compressedKey = CompressedPrefix + key;
        if (!Store.HasKey(compressedKey))
            return false;
        Store.BackUpFiles();
        unplayable.Add(Store.GetString(compressedKey));
        var next = Store.GetOlderValues(compressedKey).FirstOrDefault(copy => !unplayable.Contains(copy));
        Store.SetString(compressedKey, next ?? unplayable[0]);
        return next != null;
    }

    /// <summary>
    /// Leaves out each value that cannot be read, and keeps all others. The text reader itself would lose its way behind a value of
    /// another kind, so the text is taken apart first, as far as it can be.
    /// </summary>
    private static T? ReadDamagedJson<T>(string json, Func<Type, object?>? newPart, out int skipped)
    {
        const int Patience = 1000;
        var count = 0;
        var settings = new JsonSerializerSettings(Settings)
        {
            ContractResolver = new PartContractResolver(newPart),
            Error = (_, error) =>
            {
                LogManager.LogWarningAlways($"Left out: {error.ErrorContext.Path}: {error.ErrorContext.Error.Message}");
                error.ErrorContext.Handled = ++count < Patience;
            },
        };
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None };
        using var tokens = new JTokenWriter();
        try
        {
            tokens.WriteToken(reader);
        }
        catch (JsonException failure) when (newPart != null)
        {
            LogManager.LogWarningAlways($"Left out, with all behind it: {failure.Message}");
            count++;
        }
        // Ends what has begun.
        tokens.Close();
        var record = tokens.Token is { } read ? read.ToObject<T>(JsonSerializer.Create(settings)) : default;
        skipped = count;
        return record;
    }

    private sealed class PartContractResolver(Func<Type, object?>? make) : DefaultContractResolver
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
