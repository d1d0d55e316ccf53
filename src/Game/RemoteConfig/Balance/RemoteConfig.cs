namespace RibbonRoom;

/// <summary>A remote record that may be a mere marker for the record built into the game.</summary>
public abstract class RemoteConfig<T> : IRemoteConfig
    where T : RemoteConfig<T>
{
    /// <summary>The built-in record applies, whatever the other members say.</summary>
    public bool IsDefault;

    private T? _builtIn;

    string IRemoteConfig.BuiltInConfigName => ConfigName;

    bool IRemoteConfig.IsDefault => IsDefault;

    bool IRemoteConfig.IsComplete => IsDefault || IsComplete;

    object? IRemoteConfig.Value => GetValue();

    protected abstract string ConfigName { get; }

    /// <summary>False where something is missing without which nobody can play. The built-in record then applies, too.</summary>
    protected virtual bool IsComplete => true;

    public T? GetValue()
    {
        if (!IsDefault && IsComplete)
            return (T)this;
        _builtIn ??= ReadBuiltIn();
        return _builtIn;
    }

    IRemoteConfig IRemoteConfig.MarkAsDefault()
    {
        IsDefault = true;
        return this;
    }

    private T? ReadBuiltIn()
    {
        if (!IsDefault)
            LogManager.LogWarningAlways($"A delivered record is incomplete: {ConfigName} applies");
        return BuiltInConfigFiles.Load<T>(ConfigName);
    }
}

/// <summary>What the type of such a record need not be known for.</summary>
public interface IRemoteConfig
{
    /// <summary>The built-in record's file in <c>content/defaults</c>.</summary>
    string BuiltInConfigName { get; }

    /// <summary>It only stands for that one.</summary>
    bool IsDefault { get; }

    bool IsComplete { get; }

    /// <summary>The record itself, or the built-in one that a marker stands for; null if the content lacks it.</summary>
    object? Value { get; }

    IRemoteConfig MarkAsDefault();
}
