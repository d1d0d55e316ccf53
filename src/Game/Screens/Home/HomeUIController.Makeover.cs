/*
 * Decides what follows once the camera has zoomed out of a makeover task: reward flights, the
 * popup for the next task, an ad, or a mix of them. The event leads to ContinueAfterMakeoverTask,
 * directly or after a white flash, and that method either stops early for editing and visiting,
 * hands over to FlyRewardsAndContinue, or opens the popup and the ad itself. A pending level-up
 * holds back the ad on each of these paths.
 */
namespace RibbonRoom;

public partial class HomeUIController : IEventReceiver<MetaEvents.MakeoverZoomOutFinished>
{
    private const int InterstitialDelayMilliseconds = 600;
    private const float RewardFlightTimeoutSeconds = 15;

    public void OnEvent(MetaEvents.MakeoverZoomOutFinished e)
    {
        // If this task has made the character happy, the background changes during a white flash.
        if (e.HasCharacterBecomeHappy && CharacterRoom.Node.Active)
            FlashScreen(UpdateBackground).OnComplete(() => ContinueAfterMakeoverTask(e));
        else
            ContinueAfterMakeoverTask(e);
    }

    public void HideUIDuringSpeech() => SetUIHidden(isHidden: true);

    /// <summary>
    /// Makes the offer that ContinueAfterMakeoverTask held back while the speech was still due.
    /// </summary>
    public void ShowUIAfterSpeech(TutorialStepId speechTutorial)
    {
        SetUIHidden(isHidden: false);
        if (speechTutorial == TutorialStepId.CharacterLovesRoom && CanAffordMakeoverTask())
            MakeoverTaskPopup.Open(isAutomatic: true);
    }

    private static RewardFlights RewardFlights => MasterController.Instance.RewardFlights;

    private void ContinueAfterMakeoverTask(MetaEvents.MakeoverZoomOutFinished finishedEvent)
    {
        var task = finishedEvent.MakeoverTask;
        var isLevelUpPending = User.TempLevelUpReward != null;
        var showsAd = finishedEvent.ShowsInterstitial && !isLevelUpPending;
        // Editing or visiting offers no task and flies no rewards; at most an ad follows.
        if (finishedEvent.IsEditingOrVisiting)
        {
            if (showsAd)
                ShowHomeInterstitial();
            return;
        }

        // The popup must not open over the speech, so ShowUIAfterSpeech offers the next task
        // instead.
        var isSpeechDue = finishedEvent.HasCharacterBecomeHappy && Tutorials.IsStepPending(TutorialStepId.CharacterLovesRoom);
        var canStartNextTask = CanAffordMakeoverTask() && !isSpeechDue;
        var hasRewards = task != null && RewardFlights.PendingMakeoverRewards.Count > 0;
        if (hasRewards)
        {
            // A pending level-up stops the popup here, though not in the path without rewards
            // below.
            FlyRewardsAndContinue(offersNextTask: canStartNextTask && !isLevelUpPending, showsAd);
            return;
        }

        // After the final task of the current meta level, the popup does not open by itself, even
        // if the coins would be enough.
        var wasRevealTask = task != null && task.TaskNo == _makeoverData.GetFinalTaskNo(MetaEntity.MetaLevel);
        if (canStartNextTask && !wasRevealTask)
            MakeoverTaskPopup.Open(isAutomatic: true);
        if (showsAd)
            ShowHomeInterstitial();
    }

    /// <summary>
    /// The popup is queued until the popup manager is idle, while the rewards start flying at once.
    /// </summary>
    private void FlyRewardsAndContinue(bool offersNextTask, bool showsAd)
    {
        if (offersNextTask)
            PopupManager.OpenWhenIdle<MakeoverTaskPopup>(() => MakeoverTaskPopup.Open(isAutomatic: true));
        RewardFlights.FlyMakeoverRewards();
        if (showsAd)
            ShowInterstitialAfterRewards().FireAndForget();
    }

    private static void ShowHomeInterstitial() =>
        AdController.Instance?.TryShowInterstitial(AnalyticsEvents.ReportReasonPrefix.Meta, InterstitialDelayMilliseconds);

    /// <summary>
    /// One affordable task is enough: with prices of 30 and 50, 30 coins give true. Without open
    /// tasks it is false.
    /// </summary>
    private bool CanAffordMakeoverTask() =>
        _makeoverData.GetOpenTasksOfCurrentStage(MetaEntity).Exists(task => task.CoinAmount <= User.Coin);

    /// <summary>
    /// Waiting a frame keeps the check from running in the very frame that launched the flights.
    /// The timeout limits how long the ad waits for them.
    /// </summary>
    private async Task ShowInterstitialAfterRewards()
    {
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => !RewardFlights.AreRewardsFlying, RewardFlightTimeoutSeconds, DestroyToken);
        ShowHomeInterstitial();
    }
}
