using System.IO.Compression;
using System.Text;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace Groundwork;

// Recovers as much as possible from damaged copies of a save.
public static partial class StoredSaves
{
    private static bool TryReadCompressedSave<T>(
        string key,
        string compressed,
        Func<string, string> decompress,
        Predicate<T?> isUsable,
        Func<string, T?> deserialize,
        out T? save
    )
    {
        try
        {
            var json = decompress(compressed);
            if (json.Length == 0)
                throw new InvalidDataException("The copy is empty.");
            save = deserialize(json);
            if (!isUsable(save))
                throw new InvalidDataException("The copy is incomplete.");
            return true;
        }
        catch (Exception e)
        {
            LogManager.LogWarningAlways($"A compressed copy of {key} is damaged, falling back to an older one: {e.Message}");
            save = default;
            return false;
        }
    }

    /// <summary>Decompresses a text up to the point where it is damaged.</summary>
    private static string DecompressUntilDamage(string compressedText)
    {
        using var packed = new MemoryStream(DecodeBase64UntilDamage(compressedText));
        using var unpacked = new DeflateStream(packed, CompressionMode.Decompress);
        List<byte> bytes = [];
        try
        {
            // Read byte by byte, because a larger read that fails returns none of its bytes.
            var next = unpacked.ReadByte();
            while (next >= 0)
            {
                bytes.Add((byte)next);
                next = unpacked.ReadByte();
            }
        }
        catch (InvalidDataException)
        {
            // Everything after the damage is lost.
        }
        return Encoding.UTF8.GetString([.. bytes]);
    }

    private static byte[] DecodeBase64UntilDamage(string text)
    {
        var base64 = string.Concat(text.TakeWhile(letter => char.IsAsciiLetterOrDigit(letter) || letter is '+' or '/'));
        // Pads the text, because the length of Base64 must be a multiple of 4. The padding is never read.
        var paddedLength = (base64.Length + 3) / 4 * 4;
        return Convert.FromBase64String(base64.PadRight(paddedLength, 'A'));
    }

    /// <summary>Fills the missing values of the damaged newest copy from an older copy. Returns null if it has other damage.</summary>
    private static string? TryFillMissingValuesFromOlderSave<T>(string damagedCopy, string olderCopy, SaveRecoveryRules<T> recovery)
        where T : class
    {
        try
        {
            var json = JsonUtils.Decompress(damagedCopy);
            var save = JsonUtils.DeserializeOrThrow<T>(json);
            if (save == null)
                return null;
            var missingPaths = recovery.FindPathsOfMissingValues(save);
            if (missingPaths.Count == 0)
                return null;
            var filled = JsonUtils.DeserializeOrThrow<JToken>(json)!;
            var olderSave = JsonUtils.DeserializeOrThrow<JToken>(JsonUtils.Decompress(olderCopy))!;
            foreach (var path in missingPaths)
                CopyValueFromOlderSave(filled, olderSave, path.TrimStart('.'));
            LogManager.LogWarningAlways(
                $"Parts that are missing in the newest save were taken from an older copy: {string.Join(", ", missingPaths)}"
            );
            return filled.ToString(Formatting.None);
        }
        catch (Exception)
        {
            // If this returns null, the caller uses the older copy as it is.
            return null;
        }
    }

    private static void CopyValueFromOlderSave(JToken save, JToken olderSave, string path)
    {
        var olderValue = olderSave.SelectToken(path);
        if (olderValue is null or { Type: JTokenType.Null })
            return;
        var value = save.SelectToken(path);
        if (value == null)
        {
            AddValueAtPath(save, path, olderValue);
            return;
        }
        // A list entry is identified by its index. That only works while both lists are equally long.
        var list = value.Parent as JArray;
        var olderList = olderValue.Parent as JArray;
        var haveEntriesShifted = list != null && list.Count != olderList?.Count;
        if (!haveEntriesShifted)
            value.Replace(olderValue);
    }

    private static void AddValueAtPath(JToken save, string path, JToken value)
    {
        var dot = path.LastIndexOf('.');
        var ownerPath = dot < 0 ? "" : path[..dot];
        var memberName = path[(dot + 1)..];
        var owner = save.SelectToken(ownerPath) as JObject;
        owner?[memberName] = value;
    }

    /// <summary>
    /// Reads a damaged JSON text and skips each value that cannot be read. The text is first split into tokens, because a text reader would
    /// lose its position after a value of the wrong type.
    /// </summary>
    private static (T? ReadablePart, int SkippedValueCount) ReadDamagedJson<T>(string json, Func<Type, object?>? replacementPartFactory)
    {
        const int MaxErrors = 1000;
        var skippedValueCount = 0;
        var settings = new JsonSerializerSettings(JsonUtils.SerializerSettings)
        {
            ContractResolver = new ContractResolverWithObjectFactory(replacementPartFactory),
            Error = (_, error) =>
            {
                LogManager.LogWarningAlways($"Skipped an unreadable value: {error.ErrorContext.Path}: {error.ErrorContext.Error.Message}");
                skippedValueCount++;
                var canContinueReading = skippedValueCount < MaxErrors;
                error.ErrorContext.Handled = canContinueReading;
            },
        };
        var canReplaceMissingParts = replacementPartFactory != null;
        var readableJson = ReadJsonUntilDamage(json, canSkipRest: canReplaceMissingParts, out var isRestSkipped);
        if (isRestSkipped)
            skippedValueCount++;
        var readablePart = readableJson == null ? default : readableJson.ToObject<T>(JsonSerializer.Create(settings));
        return (readablePart, skippedValueCount);
    }

    private static JToken? ReadJsonUntilDamage(string json, bool canSkipRest, out bool isRestSkipped)
    {
        isRestSkipped = false;
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None };
        using var tokens = new JTokenWriter();
        try
        {
            tokens.WriteToken(reader);
        }
        catch (JsonException failure) when (canSkipRest)
        {
            LogManager.LogWarningAlways($"The save is unreadable from here on, and the rest was skipped: {failure.Message}");
            isRestSkipped = true;
        }
        // Closes all objects and arrays that are still open.
        tokens.Close();
        return tokens.Token;
    }

    private sealed class ContractResolverWithObjectFactory(Func<Type, object?>? make) : DefaultContractResolver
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
