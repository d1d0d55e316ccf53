using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the content of events, which is installed with the game in content/events.</summary>
public static class RecurringEventContentReader
{
    private static readonly Lazy<SharedRecurringEventLocalConfig> _sharedConfig = new(() =>
        ReadContentFile<SharedRecurringEventLocalConfig>("events/shared.json")!
    );

    public static SharedRecurringEventLocalConfig SharedConfig => _sharedConfig.Value;

    /// <param name="contentLabel">The name of a seasonal theme. If it doesn't exist, the event's default theme is used.</param>
    public static T? LoadContent<T>(int eventId, string contentLabel)
        where T : RecurringEventContentBase
    {
        // The content label comes from the server and becomes part of a path, which must not leave the content folder.
        var isSafeFolderName = contentLabel.All(letter => char.IsAsciiLetterOrDigit(letter) || letter == '_');
        var theme = isSafeFolderName ? ReadContentFile<T>($"events/{contentLabel}/event.json") : null;
        var defaultFile = $"events/{eventId}/event.json";
        // Themes made for older versions contain neither of these values.
        if (theme is { DisplayOrder: < 1 } && ReadContentFile<T>(defaultFile) is { } defaultTheme)
            (theme.DisplayOrder, theme.NotificationDelayHours) = (defaultTheme.DisplayOrder, defaultTheme.NotificationDelayHours);
        var content = theme ?? ReadContentFile<T>(defaultFile);
        content?.BoardItemDictionary = ReadItemSetsOfEvent(eventId);
        return content;
    }

    public static InsertionOrderDictionary<int, BoardItemSetData> ReadItemSetsOfEvent(int eventId) =>
        Assets.Exists($"events/{eventId}/items.json") ? BoardDataLoader.ReadItemSets($"events/{eventId}/items.json", eventId) : [];

    private static T? ReadContentFile<T>(string file)
        where T : class => Assets.ParseOrNull(file, text => JObject.Parse(text).ToObject<T>(ItemSetReader.Serializer)!);
}
