namespace RibbonRoom;

/// <summary>A remote record that may be a mere marker for the record built into the game.</summary>
public abstract class RemoteRecord<T> : IRemoteRecord
    where T : RemoteRecord<T>
{
    /// <summary>The built-in record applies, whatever the other members say.</summary>
    public bool IsDefault;

    private T? _builtIn;

    string IRemoteRecord.ResourceName => Resource;

    bool IRemoteRecord.IsDefault => IsDefault;

    bool IRemoteRecord.IsPlayable => IsDefault || IsPlayable;

    object? IRemoteRecord.Value => GetValue();

    protected abstract string Resource { get; }

    /// <summary>False where something is missing without which nobody can play. The built-in record then applies, too.</summary>
    protected virtual bool IsPlayable => true;

    public T? GetValue() => IsDefault || !IsPlayable ? _builtIn ??= ReadBuiltIn() : (T)this;

    IRemoteRecord IRemoteRecord.AsMarker()
    {
        IsDefault = true;
        return this;
    }

    private T? ReadBuiltIn()
    {
        if (!IsDefault)
            LogManager.LogWarningToAll($"A delivered record is incomplete: {Resource} applies");
        return DefaultRecords.Load<T>(Resource);
    }
}

/// <summary>What the type of such a record need not be known for.</summary>
public interface IRemoteRecord
{
    /// <summary>The built-in record's file in <c>content/defaults</c>.</summary>
    string ResourceName { get; }

    /// <summary>It only stands for that one.</summary>
    bool IsDefault { get; }

    bool IsPlayable { get; }

    /// <summary>The record itself, or the built-in one that a marker stands for; null if the content lacks it.</summary>
    object? Value { get; }

    IRemoteRecord AsMarker();
}
