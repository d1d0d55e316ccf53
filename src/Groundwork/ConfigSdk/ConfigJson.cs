using System.Collections;
using Newtonsoft.Json.Linq;
using Newtonsoft.Json.Serialization;

namespace ConfigSdk;

/// <summary>The SDK's way with JSON: texts that look like dates stay texts, and a null member or list entry counts as absent.</summary>
public static class ConfigJson
{
    private static readonly JsonSerializerSettings SerializerSettings = new()
    {
        NullValueHandling = NullValueHandling.Ignore,
        DateParseHandling = DateParseHandling.None,
        ObjectCreationHandling = ObjectCreationHandling.Replace,
        ContractResolver = new NullRemovingContractResolver(),
    };

    /// <exception cref="JsonException">The text is no JSON, or is empty.</exception>
    public static JToken Parse(string text) =>
        JToken.Load(new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None });

    public static T? Convert<T>(JToken? value) =>
        value is null or { Type: JTokenType.Null } ? default : value.ToObject<T>(JsonSerializer.Create(SerializerSettings));

    /// <summary>Whether a failure of <see cref="Parse"/> or <see cref="Convert{T}"/> is the fault of the text.</summary>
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
            ConfigExceptionHandler.ReportFailure(ConfigError.ForceSerializeToJson, failure.Message, 0);
            throw;
        }
    }

    // Records come from outside; this spares each of their readers a check of every entry.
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
