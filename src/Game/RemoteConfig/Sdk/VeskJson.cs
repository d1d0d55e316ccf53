using Newtonsoft.Json.Linq;

namespace VeskSDK;

/// <summary>The SDK's way with JSON: texts that look like dates stay texts, and a null member keeps the record's own default.</summary>
public static class VeskJson
{
    private static readonly JsonSerializerSettings IgnoreNull = new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
    };

    /// <exception cref="JsonException">The text is no JSON, or is empty.</exception>
    public static JToken Parse(string text) =>
        JToken.Load(new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None });

    public static T? Convert<T>(JToken? value) =>
        value is null or { Type: JTokenType.Null } ? default : value.ToObject<T>(JsonSerializer.Create(IgnoreNull));

    public static string Write(object value) => JsonConvert.SerializeObject(value, IgnoreNull);
}
