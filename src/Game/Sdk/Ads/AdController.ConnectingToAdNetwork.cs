namespace RibbonRoom;

// Connects to the ad network. If that fails, tries again when the player requests a rewarded ad.
public abstract partial class AdController
{
    private const float ReconnectDelaySeconds = 0.2f;

    private bool _isConnectingToAdNetwork;

    public bool IsSdkInitialized { get; private set; }

    protected virtual float AdNetworkConnectDelaySeconds => 0;

    /// <summary>Counts a request for a rewarded ad and returns true if an ad is ready.</summary>
    public bool CountRewardedAdRequestAndCheckIfReady()
    {
        var isReady = IsRewardedAdReady();
        if (ShouldCountRewardedAdRequests)
            CurrentGame.Player?.CountAdShowInSession(isInterstitial: false, isReady);
        // If the ad network was not reachable at the start, tries to connect again.
        if (!IsSdkInitialized)
            ConnectToAdNetwork(ReconnectDelaySeconds).FireAndForget();
        return isReady;
    }

    protected virtual void OnAdNetworkConnected() { }

    protected async Task ConnectToAdNetwork(float delaySeconds)
    {
        if (_isConnectingToAdNetwork || IsSdkInitialized)
            return;
        _isConnectingToAdNetwork = true;
        try
        {
            if (delaySeconds > 0)
                await Async.Delay(delaySeconds, DestroyToken);
            LogAdMessage("MediationSDK init started");
            // If the connection fails, the game tries again at the next request for a rewarded ad.
            IsSdkInitialized = await AdNetwork.CallPluginAndLogErrors(ads => ads.ConnectToNetwork(Installation.DeviceId));
        }
        finally
        {
            _isConnectingToAdNetwork = false;
        }
        if (!IsSdkInitialized)
            return;
        LogAdMessage("SDK initialized!");
        OnAdNetworkConnected();
    }
}
