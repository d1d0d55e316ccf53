namespace RibbonRoom;

/// <summary>
/// A level in the config of generated tasks. It is lower than the player's level if the player is beyond the last configured level, because
/// the last levels of the config repeat. <see cref="GeneratedTaskConfig.GetConfigLevel"/> converts a player's level.
/// </summary>
[JsonConverter(typeof(TaskConfigLevelJsonConverter))]
public readonly record struct TaskConfigLevel(int Number)
{
    public override string ToString() => $"{Number}";
}

internal sealed class TaskConfigLevelJsonConverter : JsonConverter<TaskConfigLevel>
{
    public override TaskConfigLevel ReadJson(
        JsonReader reader,
        Type objectType,
        TaskConfigLevel existingValue,
        bool hasExistingValue,
        JsonSerializer serializer
    ) => new(serializer.Deserialize<int>(reader));

    public override void WriteJson(JsonWriter writer, TaskConfigLevel value, JsonSerializer serializer) => writer.WriteValue(value.Number);
}
