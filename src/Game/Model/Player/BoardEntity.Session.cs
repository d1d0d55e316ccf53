/*
 * Keeps the counts of a play session: board actions, energy spent on spawns, and the loading and
 * showing of ads. They live in one SessionSummary, which is made on first use and stays until
 * ResetSessionSummary puts a fresh one in its place. The counting methods fetch it through
 * GetSessionSummary, then pick one field by board or outcome and raise it.
 */
namespace RibbonRoom;

public partial class BoardEntity
{
    public SessionSummary GetSessionSummary() => SessionSummary ??= SessionSummary.CreateSessionSummary();

    public void ResetSessionSummary() => SessionSummary = SessionSummary.CreateSessionSummary();

    public void CountSessionAction(SessionAction action, BoardType board)
    {
        var summary = GetSessionSummary();
        // A type other than EVENT goes to the Board counters. The ref below picks the field
        // itself, so a merge on the event board takes EventMerge from 4 to 5 and leaves BoardMerge
        // alone.
        bool isEvent = board == BoardType.EVENT;
        switch (action)
        {
            case SessionAction.Merge:
                (isEvent ? ref summary.EventMerge : ref summary.BoardMerge)++;
                break;
            case SessionAction.Remove:
                (isEvent ? ref summary.EventRemove : ref summary.BoardRemove)++;
                break;
            case SessionAction.Undo:
                (isEvent ? ref summary.EventUndo : ref summary.BoardUndo)++;
                break;
            case SessionAction.PutInBag:
                (isEvent ? ref summary.EventInv : ref summary.BoardInv)++;
                break;
        }
    }

    public void CountSpawnEnergyInSession(int energy, BoardType board)
    {
        var summary = GetSessionSummary();
        FeatureEntity.EnergyMultiplierEntity.AddSpentEnergy(energy, energy);
        (board == BoardType.EVENT ? ref summary.EventSpawn : ref summary.BoardSpawn) += energy;
    }

    public void CountAdLoadInSession(bool isInterstitial, bool isSuccess)
    {
        var summary = GetSessionSummary();
        // Without a connection the attempt is left out, so being offline does not raise the
        // failure counts.
        if (!Device.IsOnline)
            return;
        if (isInterstitial)
            (isSuccess ? ref summary.InterstitialLoadSuccess : ref summary.InterstitialLoadFail)++;
        else
            (isSuccess ? ref summary.RewardedLoadSuccess : ref summary.RewardedLoadFail)++;
    }

    public void CountAdShowInSession(bool isInterstitial, bool isReady)
    {
        var summary = GetSessionSummary();
        if (!Device.IsOnline)
            return;
        // Interstitials that are switched off count neither as shown nor as not ready; rewarded
        // ads still count. Without an SDKController the comparison yields false, and only NoAds
        // decides.
        if (isInterstitial && (User.NoAds || SDKController.Instance?.AreInterstitialsDisabled() == true))
            return;
        LogManager.Log($"UpdateSessionAdShowAnalyticsData isInterstitial: {(isInterstitial ? "true" : "false")} isReady: {isReady} ");
        if (isInterstitial)
            (isReady ? ref summary.InterstitialShowSuccess : ref summary.InterstitialShowNotReady)++;
        else
            (isReady ? ref summary.RewardedShowSuccess : ref summary.RewardedShowNotReady)++;
    }
}

/// <summary>What is counted of a session on a board, beside spawns.</summary>
public enum SessionAction
{
    Merge,
    Remove,
    Undo,
    PutInBag,
}
