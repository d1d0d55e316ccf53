using System.Buffers;
using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using Newtonsoft.Json;
using JsonException = Newtonsoft.Json.JsonException;

namespace Engine;

/// <summary>Keys with a text or a number. Nothing reaches the disk before <see cref="Flush"/>. Any thread may use it.</summary>
public static class Store
{
    public const string FileName = "store.json";
    public const string PreviousFileName = "store.previous.json";

    private static readonly Lock ValuesLock = new(),
        FlushLock = new();
    private static readonly JsonWriterOptions WriterOptions = new()
    {
        Indented = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };
    private static Dictionary<string, Value> _values = [];
    private static long _changeCount,
        _flushedChangeCount;
    private static bool _isFileValid,
        _isBackupPending;
    private static string? _previousTextAtOpen,
        _damagedTextAtOpen;

    public static int FlushCount { get; private set; }

    /// <summary>Whether the file was damaged at the start, so that what it held one flush earlier was taken.</summary>
    public static bool WasRestoredFromPreviousFile { get; private set; }

    /// <summary>Whether the last flush failed, so that what was set since the one before it would be lost.</summary>
    public static bool HasFlushFailed { get; private set; }

    /// <summary>Makes no text that is still to come.</summary>
    public static bool HasKey(string key)
    {
        lock (ValuesLock)
            return _values.ContainsKey(key);
    }

    public static string GetString(string key, string defaultValue = "") => FindText(key) ?? defaultValue;

    public static int GetInt(string key, int defaultValue = 0) =>
        int.TryParse(FindText(key), CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public static float GetFloat(string key, float defaultValue = 0) =>
        float.TryParse(FindText(key), CultureInfo.InvariantCulture, out var value) ? value : defaultValue;

    public static void SetString(string key, string? value) => SetValue(key, new Value(value ?? ""));

    /// <summary>
    /// For a text that is dear to make: it is made when it is read or written, if no other has taken its place by then. Where none can be made
    /// (null), the last one that was stays.
    /// </summary>
    public static void SetString(string key, Lazy<string?> value)
    {
        lock (ValuesLock)
            (_values[key], _changeCount) = (new Value(_values.GetValueOrDefault(key).Text, LazyText: value), _changeCount + 1);
    }

    /// <summary>Makes no garbage, so a time stamp can be rewritten all the time; it reads as its digits.</summary>
    public static void SetInt(string key, long value) => SetValue(key, new Value(Text: null, value));

    public static void SetFloat(string key, float value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Delete(string key)
    {
        lock (ValuesLock)
            if (_values.Remove(key))
                _changeCount++;
    }

    public static void DeleteAll()
    {
        lock (ValuesLock)
            (_values, _changeCount) = ([], _changeCount + 1);
    }

    /// <summary>
    /// For a caller who finds a value damaged: what the key held one flush earlier, then one flush before this run, then what stands in a
    /// file that was damaged elsewhere.
    /// The first flushes of a start come before most values are read, and push the damage into the last good file.
    /// </summary>
    public static IEnumerable<string> GetOlderValues(string key) =>
        new[] { ReadText(PreviousFileName), _previousTextAtOpen, _damagedTextAtOpen }
            .Select(text => (ParseFile(text, PreviousFileName) ?? ReadIntactLines(text)).GetValueOrDefault(key))
            .OfType<string>();

    /// <summary>
    /// Copies the store's files to where no flush overwrites them. Files with the same content are kept once. Where there is no room for
    /// the copies, nothing is flushed before there is.
    /// </summary>
    public static void BackUpFiles()
    {
        lock (FlushLock)
        {
            _isBackupPending = true;
            try
            {
                CopyFilesToBackup();
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"The saved data cannot be backed up yet: {failure.Message}");
            }
        }
    }

    /// <exception cref="IOException">The disk is full or gone.</exception>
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

    /// <exception cref="IOException">A file can't be opened, which is no reason to take it for damaged.</exception>
    /// <exception cref="UnauthorizedAccessException">A file may not be opened.</exception>
    internal static void Open()
    {
        var text = DataFiles.ReadText(FileName);
        var current = ParseFile(text, FileName);
        _previousTextAtOpen = DataFiles.ReadText(PreviousFileName);
        (_isFileValid, _changeCount, _flushedChangeCount, FlushCount, HasFlushFailed, _isBackupPending) = (
            current is not null,
            0,
            0,
            0,
            false,
            false
        );
        WasRestoredFromPreviousFile = current is null && DataFiles.Exists(FileName);
        _damagedTextAtOpen = WasRestoredFromPreviousFile ? text : null;
        if (WasRestoredFromPreviousFile)
            BackUpFiles();
        _values = (current ?? ParseFile(_previousTextAtOpen, PreviousFileName) ?? ReadIntactLines(text, _previousTextAtOpen)).ToDictionary(
            pair => pair.Key,
            pair => new Value(pair.Value ?? "")
        );
    }

    private static void FlushChanges()
    {
        KeyValuePair<string, Value>[] values;
        long changes;
        lock (ValuesLock)
        {
            if (_changeCount == _flushedChangeCount)
                return;
            (values, changes) = ([.. _values], _changeCount);
        }

        if (_isBackupPending)
            CopyFilesToBackup();
        // A damaged file must not take the place of the last good one.
        var bytes = Serialise(values);
        try
        {
            Write();
        }
        catch (IOException) when (!App.UsesVirtualTime && CacheFiles.ClearIfDiskIsFull(UserFolders.Cache))
        {
            Write();
        }
        (_flushedChangeCount, _isFileValid) = (changes, true);
        FlushCount++;

        void Write() => DataFiles.WriteBytes(FileName, bytes, _isFileValid ? PreviousFileName : null);
    }

    /// <summary>One value a line, see <see cref="ReadIntactLines"/>. It holds long texts and is written often, so it makes no others on the way.</summary>
    private static byte[] Serialise(KeyValuePair<string, Value>[] values)
    {
        var texts = Array.ConvertAll(values, pair => KeyValuePair.Create(pair.Key, GetText(pair.Key, pair.Value)));
        // An empty store is written, too.
        var bytes = new ArrayBufferWriter<byte>(32 + texts.Sum(pair => pair.Key.Length + (pair.Value?.Length ?? 0) + 32));
        using (var writer = new Utf8JsonWriter(bytes, WriterOptions))
        {
            writer.WriteStartObject();
            foreach (var (key, text) in texts)
                if (text != null)
                    writer.WriteString(key, text);
            writer.WriteEndObject();
        }
        return bytes.WrittenSpan.ToArray();
    }

    private static string? FindText(string key)
    {
        Value value;
        lock (ValuesLock)
            if (!_values.TryGetValue(key, out value))
                return null;
        return GetText(key, value);
    }

    /// <summary>Outside the lock, for others go on meanwhile. What was made once is what a later text that cannot be made gives way to.</summary>
    private static string? GetText(string key, Value value)
    {
        if (value.LazyText is not { } late)
            return value.Text ?? value.Number.ToString(CultureInfo.InvariantCulture);
        if (late.Value is not { } text)
            return value.Text;
        lock (ValuesLock)
            if (_values.TryGetValue(key, out var now) && now.LazyText is not null)
                _values[key] = now with { Text = text };
        return text;
    }

    private static void SetValue(string key, Value value)
    {
        lock (ValuesLock)
            if (!_values.TryGetValue(key, out var old) || old != value)
                (_values[key], _changeCount) = (value, _changeCount + 1);
    }

    private static void CopyFilesToBackup()
    {
        DataFiles.BackUpDamagedFile(FileName);
        DataFiles.BackUpDamagedFile(PreviousFileName);
        _isBackupPending = false;
    }

    private static string? ReadText(string name)
    {
        string? text = null;
        DataFiles.TryAndLogError($"{name} cannot be read", () => text = DataFiles.ReadText(name));
        return text;
    }

    private static Dictionary<string, string>? ParseFile(string? text, string name)
    {
        try
        {
            return text is null ? null : JsonConvert.DeserializeObject<Dictionary<string, string>>(text);
        }
        catch (JsonException failure)
        {
            Log.Warning($"{name} cannot be read: {failure.Message}");
            return null;
        }
    }

    /// <summary>
    /// One wrong letter spoils a file as a whole, but there is a value a line: those that stand whole are still good, and where none does,
    /// whoever asks may still make something of a damaged one.
    /// </summary>
    /// <param name="texts">The newest first.</param>
    private static Dictionary<string, string> ReadIntactLines(params string?[] texts)
    {
        Dictionary<string, string> found = [],
            damaged = [];
        foreach (var line in texts.SelectMany(text => text?.Split('\n') ?? []).Select(line => line.Trim().Trim(',')))
        {
            try
            {
                foreach (var (key, value) in JsonConvert.DeserializeObject<Dictionary<string, string>>($"{{{line}}}") ?? [])
                    found.TryAdd(key, value);
            }
            catch (JsonException)
            {
                if (line.Split('"', 4) is ["", var key, ": ", var rest])
                    damaged.TryAdd(key, rest.TrimEnd('"'));
            }
        }
        foreach (var (key, rest) in damaged)
            found.TryAdd(key, rest);
        return found;
    }

    /// <param name="Text">Beside a late one, the last that was made.</param>
    /// <param name="Number">Where there is no text.</param>
    /// <param name="LazyText">See <see cref="SetString(string, Lazy{string})"/>.</param>
    private readonly record struct Value(string? Text, long Number = 0, Lazy<string?>? LazyText = null);
}
