/*
 * Keeps the running counts of one session in the save's SessionSummary: board actions, energy
 * spent on spawning, and ad loads and shows. Each counting method first gets the summary through
 * GetSessionSummary, then raises the field that matches its arguments. Nothing here requests a
 * save, so the counts reach the disk only when other code saves the player.
 */
namespace RibbonRoom;

public partial class PlayerSave
{
    /// <summary>
    /// Creates the summary on first use, because the field can be null, and stores it so that later
    /// calls count in the same object.
    /// </summary>
    public SessionSummary GetSessionSummary() => SessionSummary ??= SessionSummary.CreateSessionSummary();

    /// <summary>
    /// Puts a new object in the field, so a reference fetched earlier no longer receives counts.
    /// </summary>
    public void ResetSessionSummary() => SessionSummary = SessionSummary.CreateSessionSummary();

    public void CountBoardActionInSession(CountedBoardAction action, BoardType board)
    {
        var summary = GetSessionSummary();
        // The EVENT case must stand before the discard case of the same action. A merge on EVENT
        // raises EventMerge, and on any other board BoardMerge.
        switch (action, board)
        {
            case (CountedBoardAction.Merge, BoardType.EVENT):
                summary.EventMerge++;
                break;
            case (CountedBoardAction.Merge, _):
                summary.BoardMerge++;
                break;
            case (CountedBoardAction.Remove, BoardType.EVENT):
                summary.EventRemove++;
                break;
            case (CountedBoardAction.Remove, _):
                summary.BoardRemove++;
                break;
            case (CountedBoardAction.Undo, BoardType.EVENT):
                summary.EventUndo++;
                break;
            case (CountedBoardAction.Undo, _):
                summary.BoardUndo++;
                break;
            case (CountedBoardAction.PutInBag, BoardType.EVENT):
                summary.EventInv++;
                break;
            case (CountedBoardAction.PutInBag, _):
                summary.BoardInv++;
                break;
        }
    }

    public void CountEnergySpentOnSpawningInSession(int energy, BoardType board)
    {
        var summary = GetSessionSummary();
        // Runs for both kinds of board, before the amount is added to the session's own total.
        FeatureEntity.EnergyMultiplierEntity.AddSpentEnergy(energy, energy);
        if (board == BoardType.EVENT)
            summary.EventSpawn += energy;
        else
            summary.BoardSpawn += energy;
    }

    public void CountAdLoadInSession(bool isInterstitial, bool isSuccess)
    {
        var summary = GetSessionSummary();
        // Loads while the device is offline are not counted, not even as failures.
        if (!Device.IsOnline)
            return;
        switch (isInterstitial, isSuccess)
        {
            case (true, true):
                summary.InterstitialLoadSuccess++;
                break;
            case (true, false):
                summary.InterstitialLoadFail++;
                break;
            case (false, true):
                summary.RewardedLoadSuccess++;
                break;
            case (false, false):
                summary.RewardedLoadFail++;
                break;
        }
    }

    public void CountAdShowInSession(bool isInterstitial, bool isAdReady)
    {
        var summary = GetSessionSummary();
        if (!Device.IsOnline)
            return;
        // Players with NoAds are left out for interstitials only; their rewarded ads still count.
        if (isInterstitial && User.NoAds)
            return;
        LogManager.Log($"UpdateSessionAdShowAnalyticsData isInterstitial: {(isInterstitial ? "true" : "false")} isReady: {isAdReady} ");
        switch (isInterstitial, isAdReady)
        {
            case (true, true):
                summary.InterstitialShowSuccess++;
                break;
            case (true, false):
                summary.InterstitialShowNotReady++;
                break;
            case (false, true):
                summary.RewardedShowSuccess++;
                break;
            case (false, false):
                summary.RewardedShowNotReady++;
                break;
        }
    }
}

/// <summary>The actions on a board that are counted in each session, except spawning.</summary>
public enum CountedBoardAction
{
    Merge,
    Remove,
    Undo,
    PutInBag,
}
