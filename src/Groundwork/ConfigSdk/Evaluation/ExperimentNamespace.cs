using Newtonsoft.Json.Linq;

namespace ConfigSdk;

/// <summary>
/// The range of user hashes, between 0 and 1, that an experiment uses in a namespace. Experiments whose ranges don't overlap share no
/// users.
/// </summary>
[JsonConverter(typeof(ExperimentNamespaceJsonConverter))]
public sealed record ExperimentNamespace(string Id, double Start, double End);

/// <summary>Converts a namespace from and to the JSON array [id, start, end].</summary>
public sealed class ExperimentNamespaceJsonConverter : JsonConverter<ExperimentNamespace>
{
    public override ExperimentNamespace? ReadJson(
        JsonReader reader,
        Type type,
        ExperimentNamespace? existing,
        bool hasExisting,
        JsonSerializer serializer
    ) =>
        JToken.Load(reader) switch
        {
            { Type: JTokenType.Null } => null,
            JArray { Count: >= 3 } tuple => new(tuple[0].ToString(), (double)tuple[1], (double)tuple[2]),
            _ => throw new JsonSerializationException("A namespace is an array of id, start and end."),
        };

    public override void WriteJson(JsonWriter writer, ExperimentNamespace? value, JsonSerializer serializer) =>
        serializer.Serialize(writer, value is null ? null : new object[] { value.Id, value.Start, value.End });
}
