using System.Collections;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace ConfigSdk;

/// <summary>
/// Converts configs from and to JSON. Texts that look like dates stay texts, and null members and list entries are treated as missing.
/// </summary>
public static class ConfigJsonConverter
{
    private static readonly JsonSerializerSettings SerializerSettings = new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        ContractResolver = new NullRemovingContractResolver(),
    };

    /// <exception cref="JsonException">The text is empty or is not valid JSON.</exception>
    public static JToken Parse(string text) =>
        JToken.Load(new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None });

    public static T? Convert<T>(JToken? value) =>
        value is null or { Type: JTokenType.Null } ? default : value.ToObject<T>(JsonSerializer.Create(SerializerSettings));

    /// <summary>True if an exception of <see cref="Parse"/> or <see cref="Convert{T}"/> was caused by malformed JSON.</summary>
    public static bool IsMalformedJsonError(Exception failure) =>
        failure is JsonException or InvalidCastException or ArgumentException or FormatException or OverflowException;

    public static string Serialize(object value)
    {
        try
        {
            return JsonUtils.SerializeWithRetries(value, SerializerSettings);
        }
        catch (Exception failure)
        {
            ConfigErrorReporter.ReportErrorOncePerSession(ConfigError.ForceSerializeToJson, failure.Message, 0);
            throw;
        }
    }

    // Removes null from lists, so that other code doesn't have to check each entry.
    private sealed class NullRemovingContractResolver : DefaultContractResolver
    {
        protected override JsonArrayContract CreateArrayContract(Type objectType)
        {
            var contract = base.CreateArrayContract(objectType);
            if (objectType.IsGenericType && objectType.GetGenericTypeDefinition() == typeof(List<>))
                contract.OnDeserializedCallbacks.Add((list, _) => RemoveNulls((IList)list));
            return contract;
        }

        private static void RemoveNulls(IList list)
        {
            for (var i = list.Count - 1; i >= 0; i--)
                if (list[i] is null)
                    list.RemoveAt(i);
        }
    }
}
