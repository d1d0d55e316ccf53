using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>One record of the remote configuration: its key, and what holds until the service has delivered another.</summary>
public abstract class RemoteFeature(string name)
{
    public string Key { get; } = ConfigKeys.Prefix + name;

    /// <summary>The record that is activated just before this one: see <see cref="RemoteFeatures.All"/>.</summary>
    public RemoteFeature? PrecedingFeature { get; init; }

    /// <summary>For the engine: the built-in record, or a marker that stands for it.</summary>
    public abstract object BuiltInValue { get; }

    /// <summary>Reads a delivered value as the game will.</summary>
    /// <exception cref="JsonException">It is none of this record.</exception>
    public abstract object? ReadValue(JToken? delivered);

    /// <summary>The built-in record as it stands in its file. It is shared: never change it.</summary>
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

/// <typeparam name="T">A record, or a plain number.</typeparam>
/// <param name="name">Its key without the prefix.</param>
/// <param name="builtIn">
/// What comes with the game. Without it, that is the file which a <see cref="RemoteConfig{T}"/> names, or else
/// <c>content/defaults/default_{name}.json</c>, or an empty record.
/// </param>
public sealed class RemoteFeature<T>(string name, T? builtIn = default) : RemoteFeature(name)
    where T : new()
{
    private readonly Lazy<T> _builtInValue = new(() => GetBuiltInValue(name, builtIn));
    private readonly Func<T> _readBuiltIn = () => ResolveDefaultMarker(GetBuiltInValue(name, builtIn));

    public override object BuiltInValue => _builtInValue.Value!;

    /// <summary>The value in force. A record is shared: never change it.</summary>
    public T Value
    {
        get
        {
            if (!ConfigEngine.HasFeature(Key))
                return ResolveDefaultMarker(_builtInValue.Value);
            var activeValue = ConfigClient.GetFeatureValue<T>(Key);
            return ResolveDefaultMarker(activeValue is null ? _builtInValue.Value : activeValue);
        }
    }

    /// <summary>
    /// The makers' own record has not come, or cannot be read, and the built-in one only stands in. Whatever that one switches off is not
    /// over: it waits, and so does all that the player has of it.
    /// </summary>
    public bool IsUsingFallback
    {
        get
        {
            // Only then is it known whether it can be read.
            _ = Value;
            return ConfigEngine.IsFallback(Key);
        }
    }

    public override object? ReadValue(JToken? delivered) =>
        ConfigJson.Convert<T>(delivered is null ? null : RemoteFeatures.FillMissingValues(Key, delivered));

    /// <summary>What comes with the game, read anew for whoever keeps it.</summary>
    public T ReadBuiltIn() => _readBuiltIn();

    private static T GetBuiltInValue(string name, T? builtIn)
    {
        if (builtIn is not null)
            return builtIn;
        if (new T() is IRemoteConfig config)
            return (T)config.MarkAsDefault();
        return BuiltInConfigFiles.Load<T>("default_" + name) ?? new T();
    }

    private static T ResolveDefaultMarker(T? value)
    {
        var resolved = value is IRemoteConfig config ? (T?)config.Value : value;
        return resolved ?? new T();
    }
}
