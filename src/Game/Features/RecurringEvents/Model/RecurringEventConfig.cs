namespace VevazAzovaz.RecurringEvents;

/// <summary>All that describes one event: its numbers, and the content that it is made of.</summary>
public abstract class RecurringEventConfigBase(VeskRecurringEventConfigItem remoteConfig)
{
    public RecurringEventData ModelData { get; } = new(remoteConfig);

    public abstract RecurringEventAddressableBase? GetBaseAddressable();

    public abstract bool HasAddressable();

    public abstract bool LoadAddressable(string label);
}

/// <typeparam name="T">The event's own content.</typeparam>
public class RecurringEventConfig<T>(VeskRecurringEventConfigItem remoteConfig) : RecurringEventConfigBase(remoteConfig)
    where T : RecurringEventAddressableBase
{
    private T? _addressable;

    public T GetAddressable() => _addressable ?? throw new InvalidOperationException($"The content of event {ModelData.ID} is not loaded");

    public override RecurringEventAddressableBase? GetBaseAddressable() => _addressable;

    public override bool HasAddressable() => _addressable != null;

    public override bool LoadAddressable(string label)
    {
        _addressable = Load(label);
        return _addressable != null;
    }

    protected virtual T? Load(string label) => RecurringEventContent.Load<T>(ModelData.ID, label);
}
