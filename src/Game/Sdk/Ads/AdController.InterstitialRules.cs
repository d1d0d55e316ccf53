/*
 * Decides whether an interstitial may come now and whether the rating prompt has to wait for one.
 * FindReasonAgainstInterstitial runs its checks in a fixed order and gives the first obstacle,
 * which CanShowInterstitial turns into a yes or no and, on request, a log line. Both decisions
 * compare the clock with _nextInterstitialTimeMs, which the delay methods set to the present time
 * plus an interval.
 */
namespace RibbonRoom;

// When an interstitial may come.
public abstract partial class AdController
{
    private const long MsPerSecond = 1000;

    /// <summary>
    /// Stays zero until a delay method runs, and until then the time limit blocks nothing.
    /// </summary>
    private long _nextInterstitialTimeMs;

    /// <summary>Without interstitials there is no pause to keep after an ad.</summary>
    public long NextInterstitialTimeMs =>
        SDKController.Instance!.AreInterstitialsDisabled() ? CurrentGame.Session.LastAdShownAt : _nextInterstitialTimeMs;

    public bool CanShowInterstitial(bool isOnHomeScreen, bool printLogs)
    {
        var obstacle = FindReasonAgainstInterstitial(isOnHomeScreen);
        bool canShow = obstacle is null;
        if (!printLogs)
            return canShow;
        // An empty reason still forbids the ad but has nothing to print.
        if (!string.IsNullOrEmpty(obstacle))
            PrintLog(obstacle);
        // canShow is tested first because it proves that the player and AnalyticsEntity exist,
        // which IsEarlyInterstitialDue takes for granted.
        if (canShow && IsEarlyInterstitialDue(isOnHomeScreen))
            PrintLog("ShowInterstitial can be shown since early interstitial ab is active");
        return canShow;
    }

    /// <summary>The first interstitial of a run has to wait, too.</summary>
    public void DelayFirstInterstitial() => DelayInterstitials(AnalyticsEntity?.GetInterstitialInitialInterval() ?? 0);

    /// <summary>The rating prompt waits for an interstitial that is due, and for its turn during a lesson.</summary>
    public (bool MayAsk, bool Enqueue) GetRatingPromptPermissions()
    {
        if (CurrentGame.Player is not { } player)
            return (false, false);
        bool isTutorial = SceneState == SceneController.State.TUTORIAL;
        if (!isTutorial && SceneState != SceneController.State.GAMEPLAY_ACTIVE)
            return (false, false);
        bool canAsk = !IsInterstitialDue(player);
        // With no ad due, a tutorial gives (true, true) and active gameplay (true, false); with an
        // ad due, both give (false, false).
        return (canAsk, canAsk && isTutorial);
    }

    private bool IsInterstitialDue(BoardEntity player)
    {
        if (player.User.NoAds || SDKController.Instance!.AreInterstitialsDisabled())
            return false;
        // A missing AnalyticsEntity gives null, which counts as not done, so no interstitial is
        // due and the prompt may come.
        if (AnalyticsEntity?.IsFirstInterstitialTaskDone(player.BoardTask) != true)
            return false;
        return IsInterstitialAdReady() && DateUtils.GetCurrentMilliseconds() >= _nextInterstitialTimeMs;
    }

    private void DelayNextInterstitial(bool isAfterRewardedAd)
    {
        var seconds = isAfterRewardedAd
            ? AnalyticsEntity?.GetInterstitialIntervalAfterRewardedAd()
            : AnalyticsEntity?.GetInterstitialRegularInterval();
        DelayInterstitials(seconds ?? 0);
    }

    private void DelayInterstitials(long seconds)
    {
        // Replaces the former time instead of adding to it: 120 seconds set at 1,000,000 ms give
        // 1,120,000 ms, and 0 seconds end the wait at once.
        _nextInterstitialTimeMs = DateUtils.GetCurrentMilliseconds() + seconds * MsPerSecond;
        PrintLog($"Interstitial minimum can be shown time after{seconds * MsPerSecond} ms");
    }

    /// <summary>Some early tasks bring an ad before its time.</summary>
    private bool IsEarlyInterstitialDue(bool isOnHomeScreen) =>
        !isOnHomeScreen
        && AnalyticsEntity!.GetInterstitialTriggerTasks().Contains(CurrentGame.Player!.BoardTask.GetTotalCompletedTaskCountForAds());

    /// <returns>Why no interstitial may come now, which is empty where it is nothing to tell; null when one may.</returns>
    private string? FindReasonAgainstInterstitial(bool isOnHomeScreen)
    {
        if (CurrentGame.Player is not { } player || AnalyticsEntity is not { } pacing)
            return "";
        if (player.User.NoAds)
            return "NoAds purchased. Ad will not be shown.";
        if (SDKController.Instance!.AreInterstitialsDisabled())
            return "";
        if (IsTutorialActive())
            return $"ShowInterstitial will not perform. Gameplay status: {SceneController.State.TUTORIAL}";
        if (IsAdInProgress)
            return "There is already a existing ads running";

        // A trigger task waives the first-task rule and the time limit, but energy, session cap
        // and readiness still count.
        bool isEarly = IsEarlyInterstitialDue(isOnHomeScreen);
        if (!isEarly && !pacing.IsFirstInterstitialTaskDone(player.BoardTask))
            return $"ShowInterstitial will not perform. Task {pacing.GetFirstInterstitialTaskNumber()} not completed yet.";
        long wait = _nextInterstitialTimeMs - DateUtils.GetCurrentMilliseconds();
        if (!isEarly && wait > 0)
            return $"ShowInterstitial will not perform. Time limit prevents. Remaining time : {wait / (float)MsPerSecond} sec.";

        // On a board with an event, the event's own energy is measured in place of the player's.
        int energy = CurrentGame.ShownBoard?.EventEntity?.GetEventEnergy() ?? player.User.Energy;
        if (energy < pacing.GetMinEnergyForInterstitial())
            return $"ShowInterstitial will not perform. Energy is not enough. Required: {pacing.GetMinEnergyForInterstitial()} Remaining: {energy}";
        int cap = pacing.GetMaxInterstitialsPerSession();
        // The count must stay below the cap: a cap of 3 lets an ad come at count 2 but not at 3,
        // and a cap of 0 allows none.
        if (CurrentGame.Session.InterstitialCount >= cap)
            return $"ShowInterstitial will not perform. Session cap reached. Current: {CurrentGame.Session.InterstitialCount} Session cap: {cap}";
        return IsInterstitialAdReady()
            ? null
            : $"ShowInterstitial will not perform. interstitial not ready. SDK Initialized: {IsSdkInitialized}";
    }
}
