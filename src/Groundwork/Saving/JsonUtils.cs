using System.IO.Compression;
using System.Text;

namespace Groundwork;

/// <summary>Converts objects to JSON and back.</summary>
public static class JsonUtils
{
    private const int MaxSerializeAttempts = 5;

    // Replaces the lists that a new object already contains. By default, Newtonsoft.Json would add the read entries to them.
    internal static readonly JsonSerializerSettings SerializerSettings = new()
    {
        NullValueHandling = NullValueHandling.Include,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        // Texts that look like dates stay unchanged.
        DateParseHandling = DateParseHandling.None,
    };

    public static string SerializeWithRetries(object? obj, JsonSerializerSettings? settings = null)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                if (obj == null)
                    throw new ArgumentException("object null");
                var json = JsonConvert.SerializeObject(obj, settings ?? SerializerSettings);
                if (json is "" or "null")
                    throw new ArgumentException("the serializer returned a null result");
                return json;
            }
            catch (Exception e)
            {
                if (attempt < MaxSerializeAttempts)
                    continue;
                LogManager.LogWarningAlways("Serialize exception while saving: " + e.Message);
                throw;
            }
        }
    }

    public static string? TrySerialize(object? obj)
    {
        try
        {
            return SerializeWithRetries(obj);
        }
        catch (Exception e)
        {
            LogManager.LogWarningAlways("GetJsonString exception: " + e.Message);
            return null;
        }
    }

    public static T? Deserialize<T>(string? json)
    {
        try
        {
            return DeserializeOrThrow<T>(json!);
        }
        catch (Exception e)
        {
            LogManager.LogWarning($"Error while deserializing \nMessage: {e}");
            return default;
        }
    }

    /// <summary>Compresses a text with deflate and encodes the result in Base64.</summary>
    public static string Compress(string text)
    {
        using var packed = new MemoryStream();
        using (var writer = new StreamWriter(new DeflateStream(packed, CompressionLevel.Optimal, leaveOpen: true), bufferSize: 16_384))
            writer.Write(text);
        return Convert.ToBase64String(packed.GetBuffer(), 0, (int)packed.Length);
    }

    public static string Decompress(string compressedText)
    {
        var packed = new MemoryStream(Convert.FromBase64String(compressedText));
        using var reader = new StreamReader(new DeflateStream(packed, CompressionMode.Decompress), Encoding.UTF8);
        return reader.ReadToEnd();
    }

    /// <summary>
    /// Reads an object from the game's content. The extension ".json" can be left out. Returns null if the file is missing. A broken file
    /// also returns null, and is logged as an error.
    /// </summary>
    public static T? DeserializeContentFile<T>(string path)
    {
        var fileName = AddJsonExtension(path);
        if (!Assets.Exists(fileName))
        {
            LogManager.Log($"There is no content file {fileName}");
            return default;
        }
        try
        {
            return Assets.ReadJson<T>(fileName, SerializerSettings);
        }
        catch (Exception e)
        {
            LogManager.LogError(e.Message);
            return default;
        }
    }

    public static string? ReadContentFileOrNull(string path)
    {
        try
        {
            return Assets.ReadText(AddJsonExtension(path));
        }
        catch (IOException e)
        {
            LogManager.Log(e.Message);
            return null;
        }
    }

    private static string AddJsonExtension(string path) => Path.HasExtension(path) ? path : path + ".json";

    internal static T? DeserializeOrThrow<T>(string json) => JsonConvert.DeserializeObject<T>(json, SerializerSettings);
}
