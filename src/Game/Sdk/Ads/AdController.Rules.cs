/*
 * Answers whether an interstitial may be shown and whether the rating prompt may appear.
 * CanInterstitialBeShown asks FindObstacle, whose checks end at the first that fails, and prints
 * the result on request. Both answers share _interstitialMinimumCanBeShownTimeMs as their time
 * gate; SetInitialInterstitialTime and ResetInterstitialTime set it through PutOffInterstitials.
 */
namespace RibbonRoom;

// When an interstitial may come.
public abstract partial class AdController
{
    private const long SecondMs = 1000;

    private long _interstitialMinimumCanBeShownTimeMs;

    /// <summary>Without interstitials there is no pause to keep after an ad.</summary>
    public long InterstitialMinimumCanBeShownTimeMs =>
        SDKController.Instance!.IsInterstitialDisabled() ? CurrentGame.Session.LastAdShownAt : _interstitialMinimumCanBeShownTimeMs;

    public bool CanInterstitialBeShown(bool isMeta, bool printLogs)
    {
        var obstacle = FindObstacle(isMeta);
        // An obstacle can be empty text, which blocks the ad without a log line. IsEarly may run
        // only once the obstacle is null, since it relies on a player and Pacing being there.
        if (printLogs && !string.IsNullOrEmpty(obstacle))
            PrintLog(obstacle);
        else if (printLogs && obstacle is null && IsEarly(isMeta))
            PrintLog("ShowInterstitial can be shown since early interstitial ab is active");
        return obstacle is null;
    }

    /// <summary>The first interstitial of a run has to wait, too.</summary>
    public void SetInitialInterstitialTime() => PutOffInterstitials(Pacing?.GetInterstitialInitialInterval() ?? 0);

    /// <summary>The rating prompt waits for an interstitial that is due, and for its turn during a lesson.</summary>
    public (bool MayAsk, bool Enqueue) ShowRateUsPopupPermissions()
    {
        if (CurrentGame.Player is not { } player || GameState is not (SceneController.State.GAMEPLAY_ACTIVE or SceneController.State.TUTORIAL))
            return (false, false);
        // All five conditions must hold. Without Pacing the third is false, so no ad is due and
        // the prompt need not wait.
        bool isInterstitialDue =
            !player.User.NoAds
            && !SDKController.Instance!.IsInterstitialDisabled()
            && Pacing?.IsFirstInterstitialTaskDone(player.BoardTask) == true
            && IsInterstitialAdReady()
            && DateUtils.CurrentMillisecond() >= _interstitialMinimumCanBeShownTimeMs;
        // During a lesson with no ad due this gives (true, true), in active play (true, false),
        // and with an ad due (false, false).
        return (!isInterstitialDue, !isInterstitialDue && GameState == SceneController.State.TUTORIAL);
    }

    private void ResetInterstitialTime(bool rewarded) =>
        PutOffInterstitials((rewarded ? Pacing?.GetInterstitialRewardedInterval() : Pacing?.GetInterstitialRegularInterval()) ?? 0);

    private void PutOffInterstitials(long seconds)
    {
        // Counts from now and drops the former time, so a new wait of 20 seconds can bring the
        // next ad closer when 100 were still left.
        _interstitialMinimumCanBeShownTimeMs = DateUtils.CurrentMillisecond() + seconds * SecondMs;
        PrintLog($"Interstitial minimum can be shown time after{seconds * SecondMs} ms");
    }

    /// <summary>Some early tasks bring an ad before its time.</summary>
    private bool IsEarly(bool isMeta) =>
        !isMeta && Pacing!.GetInterstitialTriggerTasks().Contains(CurrentGame.Player!.BoardTask.GetTotalCompletedTaskCountForAds());

    /// <returns>Why no interstitial may come now, which is empty where it is nothing to tell; null when one may.</returns>
    private string? FindObstacle(bool isMeta)
    {
        if (CurrentGame.Player is not { } player || Pacing is not { } pacing)
            return "";
        if (player.User.NoAds)
            return "NoAds purchased. Ad will not be shown.";
        if (SDKController.Instance!.IsInterstitialDisabled())
            return "";
        if (IsTutorialActive())
            return $"ShowInterstitial will not perform. Gameplay status: {SceneController.State.TUTORIAL}";
        if (IsAdUnderWay)
            return "There is already a existing ads running";

        // An early ad skips two checks, the first task and the time limit; the ones for energy,
        // cap and readiness apply to it as well.
        bool isEarly = IsEarly(isMeta);
        if (!isEarly && !pacing.IsFirstInterstitialTaskDone(player.BoardTask))
            return $"ShowInterstitial will not perform. Task {pacing.GetFirstInterstitialTask()} not completed yet.";
        long wait = _interstitialMinimumCanBeShownTimeMs - DateUtils.CurrentMillisecond();
        if (!isEarly && wait > 0)
            return $"ShowInterstitial will not perform. Time limit prevents. Remaining time : {wait / (float)SecondMs} sec.";

        // The energy of an event counts while its board is shown; without one, the player's own
        // does.
        int energy = CurrentGame.ShownBoard?.EventEntity?.GetSpecialEnergy() ?? player.User.Energy;
        if (energy < pacing.GetMinEnergyInterstitial())
            return $"ShowInterstitial will not perform. Energy is not enough. Required: {pacing.GetMinEnergyInterstitial()} Remaining: {energy}";
        int cap = pacing.GetInterstitialSessionCap();
        // Equality blocks: with a cap of 2, a count of 1 passes and 2 does not.
        if (CurrentGame.Session.InterstitialCount >= cap)
            return $"ShowInterstitial will not perform. Session cap reached. Current: {CurrentGame.Session.InterstitialCount} Session cap: {cap}";
        // Readiness is asked last, so this message means that the rules above have let the ad
        // through.
        return IsInterstitialAdReady()
            ? null
            : $"ShowInterstitial will not perform. interstitial not ready. SDK Initialized: {IsSdkInitialized}";
    }
}
