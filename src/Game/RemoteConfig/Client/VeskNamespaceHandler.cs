namespace VevazAzovaz.RemoteConfig;

/// <summary>Reports the player's place in each experiment namespace when it is new or has changed.</summary>
public partial class VeskNamespaceHandler(VeskNamespaceEntity entity)
{
    public VeskNamespaceEntity VeskNamespaceEntity { get; } = entity;

    public static VeskNamespaceEntity Get() => new();
}
