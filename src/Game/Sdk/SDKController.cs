namespace VevazAzovaz.Sdk;

/// <summary>Owns what comes from outside services. The desktop has no ad network, so no ad is ever ready.</summary>
public sealed partial class SDKController : BaseSubscriber
{
    /// <summary>Exists from the splash scene on.</summary>
    public static SDKController? Instance { get; private set; }

    public bool IsStarted { get; private set; }

    public long SdkInitStartTime { get; private set; }
}
