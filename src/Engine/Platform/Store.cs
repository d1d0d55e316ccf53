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
    public const string LastGoodFileName = "store.previous.json";

    private static readonly Lock Gate = new(),
        Writing = new();
    private static readonly JsonWriterOptions Layout = new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    private static Dictionary<string, Value> _values = [];
    private static long _changes,
        _flushedChanges;
    private static bool _fileIsGood,
        _isCopyOwed;
    private static string? _lastGoodAtOpen,
        _damagedAtOpen;

    public static int FlushCount { get; private set; }

    /// <summary>Whether the file was damaged at the start, so that what it held one flush earlier was taken.</summary>
    public static bool HasFallenBack { get; private set; }

    /// <summary>Whether the last flush failed, so that what was set since the one before it would be lost.</summary>
    public static bool IsFailing { get; private set; }

    /// <summary>Makes no text that is still to come.</summary>
    public static bool Has(string key)
    {
        lock (Gate)
            return _values.ContainsKey(key);
    }

    public static string GetString(string key, string otherwise = "") => Find(key) ?? otherwise;

    public static int GetInt(string key, int otherwise = 0) =>
        int.TryParse(Find(key), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static float GetFloat(string key, float otherwise = 0) =>
        float.TryParse(Find(key), CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    public static void SetString(string key, string? value) => Set(key, new Value(value ?? ""));

    /// <summary>
    /// For a text that is dear to make: it is made when it is read or written, if no other has taken its place by then. Where none can be made
    /// (null), the last one that was stays.
    /// </summary>
    public static void SetString(string key, Lazy<string?> value)
    {
        lock (Gate)
            (_values[key], _changes) = (new Value(_values.GetValueOrDefault(key).Text, Late: value), _changes + 1);
    }

    /// <summary>Makes no garbage, so a time stamp can be rewritten all the time; it reads as its digits.</summary>
    public static void SetInt(string key, long value) => Set(key, new Value(Text: null, value));

    public static void SetFloat(string key, float value) => SetString(key, value.ToString(CultureInfo.InvariantCulture));

    public static void Delete(string key)
    {
        lock (Gate)
            if (_values.Remove(key))
                _changes++;
    }

    public static void DeleteAll()
    {
        lock (Gate)
            (_values, _changes) = ([], _changes + 1);
    }

    /// <summary>
    /// For a caller who finds a value damaged: what the key held one flush earlier, then one flush before this run, then what stands in a
    /// file that was damaged elsewhere.
    /// The first flushes of a start come before most values are read, and push the damage into the last good file.
    /// </summary>
    public static IEnumerable<string> GetOlderValues(string key) =>
        new[] { ReadText(LastGoodFileName), _lastGoodAtOpen, _damagedAtOpen }
            .Select(text => (Parse(text, LastGoodFileName) ?? ReadLines(text)).GetValueOrDefault(key))
            .OfType<string>();

    /// <summary>
    /// Copies the store's files to where no flush overwrites them. Files with the same content are kept once. Where there is no room for
    /// the copies, nothing is flushed before there is.
    /// </summary>
    public static void KeepAside()
    {
        lock (Writing)
        {
            _isCopyOwed = true;
            try
            {
                CopyAside();
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"The store cannot be kept aside yet: {failure.Message}");
            }
        }
    }

    /// <exception cref="IOException">The disk is full or gone.</exception>
    /// <exception cref="UnauthorizedAccessException">The folder cannot be written.</exception>
    public static void Flush()
    {
        lock (Writing)
        {
            try
            {
                FlushChanges();
                IsFailing = false;
            }
            catch
            {
                IsFailing = true;
                throw;
            }
        }
    }

    /// <exception cref="IOException">A file can't be opened, which is no reason to take it for damaged.</exception>
    /// <exception cref="UnauthorizedAccessException">A file may not be opened.</exception>
    internal static void Open()
    {
        var text = DataFiles.ReadText(FileName);
        var current = Parse(text, FileName);
        _lastGoodAtOpen = DataFiles.ReadText(LastGoodFileName);
        (_fileIsGood, _changes, _flushedChanges, FlushCount, IsFailing, _isCopyOwed) = (current is not null, 0, 0, 0, false, false);
        HasFallenBack = current is null && DataFiles.Exists(FileName);
        _damagedAtOpen = HasFallenBack ? text : null;
        if (HasFallenBack)
            KeepAside();
        _values = (current ?? Parse(_lastGoodAtOpen, LastGoodFileName) ?? ReadLines(text, _lastGoodAtOpen)).ToDictionary(
            pair => pair.Key,
            pair => new Value(pair.Value ?? "")
        );
    }

    private static void FlushChanges()
    {
        KeyValuePair<string, Value>[] values;
        long changes;
        lock (Gate)
        {
            if (_changes == _flushedChanges)
                return;
            (values, changes) = ([.. _values], _changes);
        }

        if (_isCopyOwed)
            CopyAside();
        // A damaged file must not take the place of the last good one.
        var bytes = Serialise(values);
        try
        {
            Write();
        }
        catch (IOException) when (!App.IsVirtual && CacheFiles.MakeRoom(UserFolders.Cache))
        {
            Write();
        }
        (_flushedChanges, _fileIsGood) = (changes, true);
        FlushCount++;

        void Write() => DataFiles.WriteBytes(FileName, bytes, _fileIsGood ? LastGoodFileName : null);
    }

    /// <summary>One value a line, see <see cref="ReadLines"/>. It holds long texts and is written often, so it makes no others on the way.</summary>
    private static byte[] Serialise(KeyValuePair<string, Value>[] values)
    {
        var texts = Array.ConvertAll(values, pair => KeyValuePair.Create(pair.Key, Make(pair.Key, pair.Value)));
        // An empty store is written, too.
        var bytes = new ArrayBufferWriter<byte>(32 + texts.Sum(pair => pair.Key.Length + (pair.Value?.Length ?? 0) + 32));
        using (var writer = new Utf8JsonWriter(bytes, Layout))
        {
            writer.WriteStartObject();
            foreach (var (key, text) in texts)
                if (text != null)
                    writer.WriteString(key, text);
            writer.WriteEndObject();
        }
        return bytes.WrittenSpan.ToArray();
    }

    private static string? Find(string key)
    {
        Value value;
        lock (Gate)
            if (!_values.TryGetValue(key, out value))
                return null;
        return Make(key, value);
    }

    /// <summary>Outside the lock, for others go on meanwhile. What was made once is what a later text that cannot be made gives way to.</summary>
    private static string? Make(string key, Value value)
    {
        if (value.Late is not { } late)
            return value.Text ?? value.Number.ToString(CultureInfo.InvariantCulture);
        if (late.Value is not { } text)
            return value.Text;
        lock (Gate)
            if (_values.TryGetValue(key, out var now) && now.Late is not null)
                _values[key] = now with { Text = text };
        return text;
    }

    private static void Set(string key, Value value)
    {
        lock (Gate)
            if (!_values.TryGetValue(key, out var old) || old != value)
                (_values[key], _changes) = (value, _changes + 1);
    }

    private static void CopyAside()
    {
        DataFiles.KeepAside(FileName);
        DataFiles.KeepAside(LastGoodFileName);
        _isCopyOwed = false;
    }

    private static string? ReadText(string name)
    {
        string? text = null;
        DataFiles.Try($"{name} cannot be read", () => text = DataFiles.ReadText(name));
        return text;
    }

    private static Dictionary<string, string>? Parse(string? text, string name)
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
    private static Dictionary<string, string> ReadLines(params string?[] texts)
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
    /// <param name="Late">See <see cref="SetString(string, Lazy{string})"/>.</param>
    private readonly record struct Value(string? Text, long Number = 0, Lazy<string?>? Late = null);
}
