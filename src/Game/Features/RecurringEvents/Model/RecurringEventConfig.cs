/*
 * Joins an event's numbers from its remote record with content that is loaded later. Callers
 * holding only the base class can load and test content, while the generic class hands it out in
 * its own type. LoadContent must succeed before GetContent is called, which otherwise throws;
 * GetBaseContent gives null instead.
 */
namespace RibbonRoom;

/// <summary>All that describes one event: its numbers, and the content that it is made of.</summary>
public abstract class RecurringEventConfigBase(RecurringEventConfigItem remoteConfig)
{
    public RecurringEventData ModelData { get; } = new(remoteConfig);

    public abstract RecurringEventContentBase? GetBaseContent();

    public abstract bool HasContent();

    public abstract bool LoadContent(string label);
}

/// <typeparam name="T">The event's own content.</typeparam>
public class RecurringEventConfig<T>(RecurringEventConfigItem remoteConfig) : RecurringEventConfigBase(remoteConfig)
    where T : RecurringEventContentBase
{
    private T? _content;

    public T GetContent() => _content ?? throw new InvalidOperationException($"The content of event {ModelData.ID} is not loaded");

    public override RecurringEventContentBase? GetBaseContent() => _content;

    public override bool HasContent() => _content != null;

    public override bool LoadContent(string label)
    {
        // Overwrites earlier content even when loading yields null, so HasContent then turns
        // false.
        _content = Load(label);
        return _content != null;
    }

    protected virtual T? Load(string label) => RecurringEventContent.Load<T>(ModelData.ID, label);
}
