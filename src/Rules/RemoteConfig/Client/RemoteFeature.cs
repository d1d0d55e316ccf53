using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// Describes a config that the config service can deliver: its key, and the built-in value that is used if the service has delivered none.
/// </summary>
public abstract class RemoteFeature(string name)
{
    public string Key { get; } = ConfigKeys.FeatureKeyPrefix + name;

    /// <summary>The built-in config. If its <c>IsDefault</c> is set, the actual values are read from a file.</summary>
    public abstract object BuiltInValue { get; }

    /// <exception cref="JsonException">The value cannot be converted to this config.</exception>
    public abstract object? ConvertValue(JToken? json);

    /// <summary>The name of the file in <c>content/defaults</c> that contains the built-in config, if there is one.</summary>
    public string BuiltInConfigName =>
        (BuiltInValue as IRemoteConfig)?.BuiltInConfigName ?? "default_" + Key[ConfigKeys.FeatureKeyPrefix.Length..];

    /// <summary>The JSON of the built-in config. It is shared, so never change it.</summary>
    public JToken BuiltInJson
    {
        get
        {
            if (BuiltInValue is IRemoteConfig config)
            {
                var file = BuiltInConfigFiles.GetPath(config.BuiltInConfigName);
                if (Assets.Exists(file))
                    return Assets.ReadJsonTree(file);
            }
            return JToken.FromObject(BuiltInValue);
        }
    }
}

/// <typeparam name="T">The type of the config, or a number.</typeparam>
/// <param name="name">The key without its prefix.</param>
/// <param name="builtIn">
/// The built-in value. If it is left out, the built-in value is read from the file that a <see cref="RemoteConfig{T}"/> names, or else from
/// <c>content/defaults/default_{name}.json</c>. If there is no such file, the config is empty.
/// </param>
public sealed class RemoteFeature<T>(string name, T? builtIn = default) : RemoteFeature(name)
    where T : new()
{
    private readonly Lazy<T> _builtInValue = new(() => GetBuiltInValue(name, builtIn));
    private readonly Func<T> _readBuiltInValue = () => GetUsableOrBuiltInConfig(GetBuiltInValue(name, builtIn));

    public override object BuiltInValue => _builtInValue.Value!;

    /// <summary>The active value. Configs are shared, so never change them.</summary>
    public T Value
    {
        get
        {
            if (RemoteConfigEngine.GetInstance()?.IsKnownConfigKey(Key) != true)
                return GetUsableOrBuiltInConfig(_builtInValue.Value);
            var activeValue = FindActiveValue();
            return GetUsableOrBuiltInConfig(activeValue is null ? _builtInValue.Value : activeValue);
        }
    }

    /// <summary>
    /// True if the delivered config is missing or can't be read, so that the built-in config is used. If the built-in config disables a
    /// feature, the feature is only paused, and the player keeps everything that belongs to it.
    /// </summary>
    public bool IsUsingBuiltInFallback
    {
        get
        {
            // The value is read first, because errors in a config are only detected when it is read.
            _ = Value;
            return RemoteConfigEngine.GetInstance()?.IsServerValueUnavailable(Key) == true;
        }
    }

    public override object? ConvertValue(JToken? json) => ConfigJsonConverter.Convert<T>(json);

    /// <summary>Returns the value that the config engine has activated, or null if there is none. The object is shared.</summary>
    public T? FindActiveValue(bool evaluateAgain = false) =>
        RemoteConfigEngine.GetInstance() is { } engine ? engine.GetConfigValue<T>(Key, evaluateAgain, saveToDisk: true) : default;

    /// <summary>Reads the built-in config again. The result is not shared.</summary>
    public T ReadBuiltInValue() => _readBuiltInValue();

    private static T GetBuiltInValue(string name, T? valueSetInCode)
    {
        if (valueSetInCode is not null)
            return valueSetInCode;
        if (new T() is IRemoteConfig config)
            return (T)config.SwitchToBuiltInConfig();
        return BuiltInConfigFiles.Load<T>("default_" + name) ?? new T();
    }

    private static T GetUsableOrBuiltInConfig(T? value)
    {
        var resolved = value is IRemoteConfig config ? (T?)config.Value : value;
        return resolved ?? new T();
    }
}
