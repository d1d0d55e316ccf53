namespace RibbonRoom;

/// <summary>Decides when an interstitial (a full-screen ad without a reward) may be shown.</summary>
public sealed class InterstitialRules(AdController ads)
{
    public const long MsPerSecond = 1000;

    private const string BlockReasonThatIsNotLogged = "";

    private long _nextInterstitialTimeMs;

    private static BoardSceneController.State SceneState => GameComponent.SceneState;

    /// <summary>
    /// The earliest time for the next interstitial. If interstitials are disabled, this is the time of the last ad instead.
    /// </summary>
    public long NextInterstitialTimeMs =>
        AdsAndAnalyticsController.Instance!.AreInterstitialsDisabled() ? CurrentGame.ProgramSession.LastAdShownAt : _nextInterstitialTimeMs;

    public bool CanShowInterstitial(bool isOnHomeScreen, bool logsBlockReason)
    {
        var blockReason = FindInterstitialBlockReason(isOnHomeScreen);
        if (blockReason != null)
        {
            if (logsBlockReason && blockReason != BlockReasonThatIsNotLogged)
                ads.LogAdMessage(blockReason);
            return false;
        }
        if (logsBlockReason && HasReachedTaskForEarlyInterstitial(isOnHomeScreen))
            ads.LogAdMessage("ShowInterstitial can be shown since early interstitial ab is active");
        return true;
    }

    public void DelayFirstInterstitial() =>
        SetSecondsUntilNextInterstitial(Installation.SavedData?.GetSecondsBeforeFirstInterstitial() ?? 0);

    /// <summary>
    /// Returns whether the prompt to rate the game may open now, and whether it must wait until a tutorial has ended. The prompt must not
    /// open when an interstitial is about to be shown.
    /// </summary>
    public (bool MayAsk, bool Enqueue) CheckIfRatingPopupCanOpenOrMustWait()
    {
        if (CurrentGame.Player is not { } player)
            return (false, false);
        bool isTutorial = SceneState == BoardSceneController.State.TUTORIAL;
        if (!isTutorial && SceneState != BoardSceneController.State.GAMEPLAY_ACTIVE)
            return (false, false);
        bool canAsk = !IsInterstitialDue(player);
        return (canAsk, canAsk && isTutorial);
    }

    private bool IsInterstitialDue(PlayerSave player)
    {
        if (player.User.NoAds || AdsAndAnalyticsController.Instance!.AreInterstitialsDisabled())
            return false;
        if (Installation.SavedData?.AreTasksForFirstInterstitialDone(player.BoardTask) != true)
            return false;
        return ads.IsInterstitialAdReady() && DateUtils.GetCurrentUnixMilliseconds() >= _nextInterstitialTimeMs;
    }

    public void DelayNextInterstitial(bool isAfterRewardedAd)
    {
        var seconds = isAfterRewardedAd
            ? Installation.SavedData?.GetSecondsFromRewardedAdToInterstitial()
            : Installation.SavedData?.GetSecondsBetweenInterstitials();
        SetSecondsUntilNextInterstitial(seconds ?? 0);
    }

    private void SetSecondsUntilNextInterstitial(long seconds)
    {
        _nextInterstitialTimeMs = DateUtils.GetCurrentUnixMilliseconds() + seconds * MsPerSecond;
        ads.LogAdMessage($"Interstitial minimum can be shown time after{seconds * MsPerSecond} ms");
    }

    /// <summary>
    /// True if the player has just completed one of the configured tasks after which an interstitial may be shown earlier than usual.
    /// </summary>
    private bool HasReachedTaskForEarlyInterstitial(bool isOnHomeScreen) =>
        !isOnHomeScreen
        && Installation
            .SavedData!.GetTaskNumbersForEarlyInterstitials()
            .Contains(CurrentGame.Player!.BoardTask.GetCompletedTaskCountForAdRules());

    /// <returns>
    /// Why no interstitial may be shown now, or null if one may. <see cref="BlockReasonThatIsNotLogged"/> if the reason is not worth a log
    /// entry.
    /// </returns>
    private string? FindInterstitialBlockReason(bool isOnHomeScreen)
    {
        if (CurrentGame.Player is not { } player || Installation.SavedData is not { } pacing)
            return BlockReasonThatIsNotLogged;
        if (player.User.NoAds)
            return "NoAds purchased. Ad will not be shown.";
        if (AdsAndAnalyticsController.Instance!.AreInterstitialsDisabled())
            return BlockReasonThatIsNotLogged;
        if (SceneState == BoardSceneController.State.TUTORIAL || Tutorials.ActiveStep != null)
            return $"ShowInterstitial will not perform. Gameplay status: {BoardSceneController.State.TUTORIAL}";
        if (ads.IsAdInProgress)
            return "There is already a existing ads running";

        var tooEarlyReason = HasReachedTaskForEarlyInterstitial(isOnHomeScreen)
            ? null
            : FindReasonWhyInterstitialIsTooEarly(player, pacing);
        if (tooEarlyReason != null)
            return tooEarlyReason;

        int energy = CurrentGame.ShownEventRun?.GetEventEnergy() ?? player.User.Energy;
        if (energy < pacing.GetMinEnergyForInterstitial())
            return $"ShowInterstitial will not perform. Energy is not enough. Required: {pacing.GetMinEnergyForInterstitial()} Remaining: {energy}";
        int cap = pacing.GetMaxInterstitialsPerSession();
        if (CurrentGame.ProgramSession.InterstitialCountForSessionCap >= cap)
            return $"ShowInterstitial will not perform. Session cap reached. Current: {CurrentGame.ProgramSession.InterstitialCountForSessionCap} Session cap: {cap}";
        return ads.IsInterstitialAdReady()
            ? null
            : $"ShowInterstitial will not perform. interstitial not ready. SDK Initialized: {ads.IsSdkInitialized}";
    }

    private string? FindReasonWhyInterstitialIsTooEarly(PlayerSave player, InstallationSave analyticsData)
    {
        if (!analyticsData.AreTasksForFirstInterstitialDone(player.BoardTask))
            return $"ShowInterstitial will not perform. Task {analyticsData.GetTaskNumberForFirstInterstitial()} not completed yet.";
        long waitMs = _nextInterstitialTimeMs - DateUtils.GetCurrentUnixMilliseconds();
        return waitMs > 0
            ? $"ShowInterstitial will not perform. Time limit prevents. Remaining time : {waitMs / (float)MsPerSecond} sec."
            : null;
    }
}
