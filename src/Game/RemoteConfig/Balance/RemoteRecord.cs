namespace VevazAzovaz.RemoteConfig;

/// <summary>A remote record that may be a mere marker for the record built into the game.</summary>
public abstract class RemoteRecord<T> : IRemoteRecord
    where T : RemoteRecord<T>
{
    /// <summary>The built-in record applies, whatever the other members say.</summary>
    public bool IsDefault;

    string IRemoteRecord.ResourceName => Resource;

    bool IRemoteRecord.IsMarker => IsDefault;

    protected abstract string Resource { get; }

    public T? GetValue() => IsDefault ? DefaultRecords.Load<T>(Resource) : (T)this;
}

/// <summary>Tells a marker, whatever its type, and the built-in record that it stands for.</summary>
public interface IRemoteRecord
{
    string ResourceName { get; }

    bool IsMarker { get; }
}
