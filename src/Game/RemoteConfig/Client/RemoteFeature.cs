namespace VevazAzovaz.RemoteConfig;

/// <summary>One record of the remote configuration: its key, and what holds until the service has delivered another.</summary>
public abstract class RemoteFeature(string name)
{
    public string Key { get; } = VeskKeys.Prefix + name;

    public abstract object? LocalValue { get; }
}

/// <summary>The built-in record is <c>content/defaults/default_{name}.json</c>.</summary>
public sealed class RemoteFeature<T>(string name) : RemoteFeature(name)
    where T : class, new()
{
    private readonly Lazy<T> _builtIn = new(() => DefaultRecords.Load<T>("default_" + name) ?? new());

    public override object LocalValue => _builtIn.Value;

    /// <summary>The record in force. It is shared: never change it.</summary>
    public T Value =>
        VeskClient.GetFeatureValue<T>(Key) is { } delivered and not IRemoteRecord { IsMarker: true } ? delivered : _builtIn.Value;
}
