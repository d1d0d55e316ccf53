using System.Buffers;
using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using JsonException = Newtonsoft.Json.JsonException;

namespace Engine;

/// <summary>
/// Saves texts and numbers under keys. Changes are only written to the disk by <see cref="Flush"/>. Any thread may use this class.
/// </summary>
public static class KeyValueStore
{
    public const string FileName = "store.json";
    public const string PreviousFileName = "store.previous.json";

    private static readonly Lock ValuesLock = new(),
        FlushLock = new();
    private static readonly JsonWriterOptions JsonOptions = new()
    {
        Indented = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
    private static Dictionary<string, Value> _valuesByKey = [];
    private static long _valueChangeCount,
        _flushedChangeCount;
    private static bool _isCurrentFileValid,
        _isBackupPending;
    private static string? _textOfPreviousFileAtGameStart,
        _textOfDamagedFileAtGameStart;

    public static int FlushCount { get; private set; }

    /// <summary>True if the file was damaged at the start and older or repaired values were loaded instead.</summary>
    public static bool WasFileDamagedAtGameStart { get; private set; }

    public static bool HasFlushFailed { get; private set; }

    /// <summary>
    /// Returns true if the key has a value. A text that is created lazily counts as a value, and is not created by this call.
    /// </summary>
    public static bool HasKey(string key)
    {
        lock (ValuesLock)
            return _valuesByKey.ContainsKey(key);
    }

    public static string GetString(string key, string defaultValue = "") => FindValueAsText(key) ?? defaultValue;

    public static int GetInt(string key, int defaultValue = 0) =>
        int.TryParse(FindValueAsText(key), CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public static float GetFloat(string key, float defaultValue = 0) =>
        float.TryParse(FindValueAsText(key), CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public static void SetString(string key, string? value) => SetValue(key, new Value(value ?? ""));

    /// <summary>
    /// Saves a text that is slow to create. The text is created only when it is read or written to the disk. If it is then null, the
    /// previous text is kept.
    /// </summary>
    public static void SetString(string key, Lazy<string?> value)
    {
        lock (ValuesLock)
        {
            var lastText = _valuesByKey.GetValueOrDefault(key).Text;
            _valuesByKey[key] = new Value(lastText, LazyText: value);
            _valueChangeCount++;
        }
    }

    /// <summary>Saves a number without allocating memory. The number can also be read as text.</summary>
    public static void SetInt(string key, long value) => SetValue(key, new Value(Text: null, value));

    public static void SetFloat(string key, float value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Delete(string key)
    {
        lock (ValuesLock)
        {
            var wasRemoved = _valuesByKey.Remove(key);
            if (wasRemoved)
                _valueChangeCount++;
        }
    }

    public static void DeleteAllValues()
    {
        lock (ValuesLock)
        {
            _valuesByKey = [];
            _valueChangeCount++;
        }
    }

    /// <summary>
    /// Returns older values of a key whose current value is damaged: from the previous flush, from before this run, and from the file that
    /// was damaged at the start. The first flushes of a run may already have copied the damage into the previous file.
    /// </summary>
    public static IEnumerable<string> GetOlderValuesFromFiles(string key)
    {
        string?[] texts = [ReadText(PreviousFileName), _textOfPreviousFileAtGameStart, _textOfDamagedFileAtGameStart];
        return texts.Select(text => FindValueInFileText(text, key)).OfType<string>();
    }

    private static string? FindValueInFileText(string? fileText, string key)
    {
        var values = ParseFile(fileText, PreviousFileName) ?? ReadValuesLineByLine(fileText);
        return values.GetValueOrDefault(key);
    }

    /// <summary>
    /// Copies the store's files to a folder where they are never overwritten. If the disk is too full for the copies, no changes are
    /// flushed until the copies have been made.
    /// </summary>
    public static void BackUpFiles()
    {
        lock (FlushLock)
        {
            _isBackupPending = true;
            try
            {
                CopyFilesToBackup();
                _isBackupPending = false;
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"The saved data cannot be backed up yet: {failure.Message}");
            }
        }
    }

    /// <exception cref="IOException">The disk is full or missing.</exception>
    /// <exception cref="UnauthorizedAccessException">The folder cannot be written.</exception>
    public static void Flush()
    {
        lock (FlushLock)
        {
            try
            {
                FlushChanges();
                HasFlushFailed = false;
            }
            catch
            {
                HasFlushFailed = true;
                throw;
            }
        }
    }

    /// <exception cref="IOException">A file cannot be opened, which does not mean that it is damaged.</exception>
    /// <exception cref="UnauthorizedAccessException">The user may not open a file.</exception>
    internal static void LoadValuesFromFile()
    {
        var text = PlayerDataFiles.ReadText(FileName);
        var currentValues = ParseFile(text, FileName);
        _textOfPreviousFileAtGameStart = PlayerDataFiles.ReadText(PreviousFileName);
        _isCurrentFileValid = currentValues is not null;
        ResetFlushState();

        var isCurrentFileDamaged = currentValues is null && PlayerDataFiles.Exists(FileName);
        _textOfDamagedFileAtGameStart = isCurrentFileDamaged ? text : null;
        if (isCurrentFileDamaged)
            BackUpFiles();

        var values = currentValues
            ?? ParseFile(_textOfPreviousFileAtGameStart, PreviousFileName)
            ?? ReadValuesLineByLine(text, _textOfPreviousFileAtGameStart);
        _valuesByKey = values.ToDictionary(pair => pair.Key, pair => new Value(pair.Value ?? ""));
        WasFileDamagedAtGameStart = isCurrentFileDamaged;
    }

    private static void ResetFlushState()
    {
        _valueChangeCount = 0;
        _flushedChangeCount = 0;
        FlushCount = 0;
        HasFlushFailed = false;
        _isBackupPending = false;
    }

    private static void FlushChanges()
    {
        KeyValuePair<string, Value>[] values;
        long changeCount;
        lock (ValuesLock)
        {
            if (_valueChangeCount == _flushedChangeCount)
                return;
            values = [.. _valuesByKey];
            changeCount = _valueChangeCount;
        }

        if (_isBackupPending)
        {
            CopyFilesToBackup();
            _isBackupPending = false;
        }
        WriteFileAndRetryOnFullDisk(Serialize(values));
        _flushedChangeCount = changeCount;
        _isCurrentFileValid = true;
        FlushCount++;
    }

    private static void WriteFileAndRetryOnFullDisk(byte[] bytes)
    {
        // If the current file was damaged at the start, it must not replace the previous file, which is valid.
        var backupName = _isCurrentFileValid ? PreviousFileName : null;
        var mayDeleteCache = !App.UsesVirtualTime;
        try
        {
            PlayerDataFiles.WriteBytes(FileName, bytes, backupName);
        }
        catch (IOException) when (mayDeleteCache)
        {
            var hasFreedSpace = CacheFiles.DeleteCacheIfDiskIsFull(UserFolders.CacheFolder);
            if (!hasFreedSpace)
                throw;
            PlayerDataFiles.WriteBytes(FileName, bytes, backupName);
        }
    }

    /// <summary>Writes one value per line, as <see cref="ReadValuesLineByLine"/> needs it.</summary>
    private static byte[] Serialize(KeyValuePair<string, Value>[] values)
    {
        var texts = Array.ConvertAll(values, pair => KeyValuePair.Create(pair.Key, GetAndCacheTextOfValue(pair.Key, pair.Value)));
        const int BytesForBraces = 32,
            BytesForQuotesAndEscapes = 32;
        var expectedBytes = BytesForBraces + texts.Sum(pair => pair.Key.Length + (pair.Value?.Length ?? 0) + BytesForQuotesAndEscapes);
        var bytes = new ArrayBufferWriter<byte>(expectedBytes);
        using (var writer = new Utf8JsonWriter(bytes, JsonOptions))
        {
            writer.WriteStartObject();
            foreach (var (key, text) in texts)
                if (text != null)
                    writer.WriteString(key, text);
            writer.WriteEndObject();
        }
        return bytes.WrittenSpan.ToArray();
    }

    private static string? FindValueAsText(string key)
    {
        Value value;
        lock (ValuesLock)
            if (!_valuesByKey.TryGetValue(key, out value))
                return null;
        return GetAndCacheTextOfValue(key, value);
    }

    /// <summary>
    /// Lazy texts are created outside the lock, so that other threads can continue. The created text is kept, because a later lazy text for
    /// the same key may return null.
    /// </summary>
    private static string? GetAndCacheTextOfValue(string key, Value value)
    {
        if (value.LazyText is null)
            return value.Text ?? value.Number.ToString(CultureInfo.InvariantCulture);
        var newText = value.LazyText.Value;
        if (newText is null)
            return value.Text;
        CacheTextOfLazyValue(key, newText);
        return newText;
    }

    private static void CacheTextOfLazyValue(string key, string text)
    {
        lock (ValuesLock)
            if (_valuesByKey.TryGetValue(key, out var currentValue) && currentValue.LazyText is not null)
                _valuesByKey[key] = currentValue with { Text = text };
    }

    private static void SetValue(string key, Value value)
    {
        lock (ValuesLock)
        {
            if (_valuesByKey.TryGetValue(key, out var currentValue) && currentValue == value)
                return;
            _valuesByKey[key] = value;
            _valueChangeCount++;
        }
    }

    private static void CopyFilesToBackup()
    {
        PlayerDataFiles.BackUpDamagedFile(FileName);
        PlayerDataFiles.BackUpDamagedFile(PreviousFileName);
    }

    private static string? ReadText(string fileName)
    {
        string? text = null;
        PlayerDataFiles.TryFileActionOrLogError($"{fileName} cannot be read", () => text = PlayerDataFiles.ReadText(fileName));
        return text;
    }

    private static Dictionary<string, string>? ParseFile(string? fileText, string fileName)
    {
        try
        {
            return fileText is null ? null : JsonConvert.DeserializeObject<Dictionary<string, string>>(fileText);
        }
        catch (JsonException failure)
        {
            Log.Warning($"{fileName} cannot be read: {failure.Message}");
            return null;
        }
    }

    /// <summary>
    /// Reads the values line by line, because a single wrong character makes the whole file invalid as JSON. If all lines with a key are
    /// damaged, the damaged value is returned, because the caller may be able to repair it.
    /// </summary>
    /// <param name="fileTexts">The texts of files, the newest first.</param>
    private static Dictionary<string, string> ReadValuesLineByLine(params string?[] fileTexts)
    {
        var intactValues = new Dictionary<string, string>();
        var damagedValues = new Dictionary<string, string>();
        var lines = fileTexts.SelectMany(text => text?.Split('\n') ?? []).Select(line => line.Trim().Trim(','));
        foreach (var line in lines)
        {
            try
            {
                foreach (var (key, value) in JsonConvert.DeserializeObject<Dictionary<string, string>>($"{{{line}}}") ?? [])
                    intactValues.TryAdd(key, value);
            }
            catch (JsonException)
            {
                var damagedLine = Regex.Match(line, """^"(?<key>[^"]*)": "(?<value>.*)""");
                if (damagedLine.Success)
                    damagedValues.TryAdd(damagedLine.Groups["key"].Value, damagedLine.Groups["value"].Value.TrimEnd('"'));
            }
        }
        var valuesWithoutIntactCopy = damagedValues.ExceptBy(intactValues.Keys, damaged => damaged.Key);
        return intactValues.Concat(valuesWithoutIntactCopy).ToDictionary();
    }

    /// <param name="Text">The text, or the last created one if there is also a lazy text.</param>
    /// <param name="Number">Used if there is no text.</param>
    /// <param name="LazyText">See <see cref="SetString(string, Lazy{string})"/>.</param>
    private readonly record struct Value(string? Text, long Number = 0, Lazy<string?>? LazyText = null);
}
