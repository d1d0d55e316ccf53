namespace RibbonRoom;

/// <summary>
/// A config that the config service can deliver. If <see cref="IsDefault"/> is set, its other members are not used, and the built-in config
/// applies instead.
/// </summary>
public abstract class RemoteConfig<T> : IRemoteConfig
    where T : RemoteConfig<T>
{
    public bool IsDefault;

    private T? _builtInConfig;

    string IRemoteConfig.BuiltInConfigName => ConfigName;

    bool IRemoteConfig.UsesBuiltInConfig => IsDefault;

    bool IRemoteConfig.HasAllRequiredValues => IsDefault || HasAllRequiredValues;

    object? IRemoteConfig.Value => GetValue();

    protected abstract string ConfigName { get; }

    /// <summary>False if the config lacks something that players need to continue the game.</summary>
    protected virtual bool HasAllRequiredValues => true;

    public T? GetValue()
    {
        if (!IsDefault && HasAllRequiredValues)
            return (T)this;
        _builtInConfig ??= ReadBuiltInConfig();
        return _builtInConfig;
    }

    IRemoteConfig IRemoteConfig.SwitchToBuiltInConfig()
    {
        IsDefault = true;
        return this;
    }

    private T? ReadBuiltInConfig()
    {
        if (!IsDefault)
            LogManager.LogWarningAlways($"A remote config is incomplete, so the built-in {ConfigName} is used");
        return BuiltInConfigFiles.Load<T>(ConfigName);
    }
}

/// <summary>The members of a remote config that can be used without knowing its type.</summary>
public interface IRemoteConfig
{
    /// <summary>The name of the built-in config's file in <c>content/defaults</c>.</summary>
    string BuiltInConfigName { get; }

    /// <summary>True if the built-in config should be used instead of this one.</summary>
    bool UsesBuiltInConfig { get; }

    bool HasAllRequiredValues { get; }

    /// <summary>
    /// This config, or the built-in one if this config is incomplete or marked as default. Null if there is no built-in config.
    /// </summary>
    object? Value { get; }

    IRemoteConfig SwitchToBuiltInConfig();
}
