namespace VevazAzovaz.Sdk;

/// <summary>The ad back end. The desktop has no ad network, so no ad is ever ready.</summary>
public sealed partial class MediationSDKController
{
    public static MediationSDKController Instance { get; } = new();

    public bool IsRewardedAdReady(bool userClick = false) => false;
}
