using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads what events are made of. It ships with the game, in content/events.</summary>
public static class RecurringEventContentReader
{
    private static readonly Lazy<SharedRecurringEventLocalConfig> _sharedConfig = new(() =>
        Read<SharedRecurringEventLocalConfig>("events/shared.json")!
    );

    public static SharedRecurringEventLocalConfig SharedConfig => _sharedConfig.Value;

    /// <param name="eventId">The event.</param>
    /// <param name="contentLabel">A look for the time of year. The event wears its ordinary one where there is none of that name.</param>
    public static T? LoadContent<T>(int eventId, string contentLabel)
        where T : RecurringEventContentBase
    {
        // The label comes from the service, and must not lead out of the folder.
        var seasonalContent = contentLabel.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_')
            ? Read<T>($"events/{contentLabel}/event.json")
            : null;
        var content = seasonalContent ?? Read<T>($"events/{eventId}/event.json");
        content?.BoardItemDictionary = ReadItemSets(eventId);
        return content;
    }

    /// <summary>The things that the event lays on the board.</summary>
    public static SerializableDictionary<int, BoardItemSetData> ReadItemSets(int id) =>
        Assets.Exists($"events/{id}/items.json") ? BoardDataLoader.ReadItemSets($"events/{id}/items.json", id) : [];

    private static T? Read<T>(string file)
        where T : class => Assets.ReadTextOrNull(file) is { } text ? JObject.Parse(text).ToObject<T>(ItemSetReader.Serializer) : null;
}
