namespace RibbonRoom.Model;

public partial class BoardEntity
{
    public SessionSummary GetSessionSummary() => SessionSummary ??= SessionSummary.CreateSessionSummary();

    public void ResetSessionSummary() => SessionSummary = SessionSummary.CreateSessionSummary();

    public void UpdateSessionSummary(
        bool merge = false,
        bool spawn = false,
        bool remove = false,
        bool undo = false,
        bool inventory = false,
        BoardType boardType = BoardType.DEFAULT,
        int energyConsume = 0
    )
    {
        var summary = GetSessionSummary();
        bool isEvent = boardType == BoardType.EVENT;
        if (spawn)
            FeatureEntity.EnergyMultiplierEntity.AddEnergySpend(energyConsume, energyConsume);
        if (spawn)
            (isEvent ? ref summary.EventSpawn : ref summary.BoardSpawn) += energyConsume;
        if (merge)
            (isEvent ? ref summary.EventMerge : ref summary.BoardMerge)++;
        if (remove)
            (isEvent ? ref summary.EventRemove : ref summary.BoardRemove)++;
        if (undo)
            (isEvent ? ref summary.EventUndo : ref summary.BoardUndo)++;
        if (inventory)
            (isEvent ? ref summary.EventInv : ref summary.BoardInv)++;
    }

    public void UpdateSessionAdLoadAnalyticsData(bool isInterstitial, bool isSuccess)
    {
        var summary = GetSessionSummary();
        if (!Device.IsOnline)
            return;
        if (isInterstitial)
            (isSuccess ? ref summary.InterstitialLoadSuccess : ref summary.InterstitialLoadFail)++;
        else
            (isSuccess ? ref summary.RewardedLoadSuccess : ref summary.RewardedLoadFail)++;
    }

    public void UpdateSessionAdShowAnalyticsData(bool isInterstitial, bool isReady)
    {
        var summary = GetSessionSummary();
        if (!Device.IsOnline)
            return;
        if (isInterstitial && (User.NoAds || SDKController.Instance?.IsInterstitialDisabled() == true))
            return;
        LogManager.Log($"UpdateSessionAdShowAnalyticsData isInterstitial: {(isInterstitial ? "true" : "false")} isReady: {isReady} ");
        if (isInterstitial)
            (isReady ? ref summary.InterstitialShowSuccess : ref summary.InterstitialShowNotReady)++;
        else
            (isReady ? ref summary.RewardedShowSuccess : ref summary.RewardedShowNotReady)++;
    }
}
