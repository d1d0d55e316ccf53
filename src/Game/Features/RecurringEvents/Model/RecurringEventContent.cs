using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads what events are made of. It ships with the game, in content/events.</summary>
public static class RecurringEventContent
{
    private static readonly Lazy<SharedRecurringEventLocalConfig> _shared = new(() =>
        Read<SharedRecurringEventLocalConfig>("events/shared.json")!
    );

    public static SharedRecurringEventLocalConfig Shared => _shared.Value;

    /// <param name="id">The event.</param>
    /// <param name="label">A look for the time of year. The event wears its ordinary one where there is none of that name.</param>
    public static T? Load<T>(int id, string label)
        where T : RecurringEventContentBase
    {
        // The label comes from the service, and must not lead out of the folder.
        var look = label.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_') ? Read<T>($"events/{label}/event.json") : null;
        var content = look ?? Read<T>($"events/{id}/event.json");
        content?.BoardItemDictionary = ReadItemSets(id);
        return content;
    }

    /// <summary>The things that the event lays on the board.</summary>
    public static SerializableDictionary<int, BoardItemSetData> ReadItemSets(int id) =>
        Assets.Exists($"events/{id}/items.json") ? BoardDataLoader.ReadItemSets($"events/{id}/items.json", id) : [];

    private static T? Read<T>(string file)
        where T : class => Assets.TextOrNull(file) is { } text ? JObject.Parse(text).ToObject<T>(ItemSetReader.Serializer) : null;
}
