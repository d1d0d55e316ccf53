/*
 * Decides what follows once the zoom-out after a makeover task has finished. After a white flash,
 * if the character has just become happy in her room, ContinueAfterMakeoverTask takes one of three
 * ways: only an ad while a character is edited or visited; the flight of pending rewards, with the
 * popup and the ad held back; or the popup and the ad without a wait for rewards. A speech that is
 * due holds the popup back until ShowUIAfterCharacterSpeech.
 */
namespace RibbonRoom;

public partial class HomeUIController : IEventReceiver<HomeScreenEvents.MakeoverZoomOutFinished>
{
    private const int InterstitialDelayAfterMakeoverMs = 600;
    private const float RewardFlightTimeoutSeconds = 15;

    public void OnEvent(HomeScreenEvents.MakeoverZoomOutFinished e)
    {
        // If this task has made the character happy, the background changes during a white flash.
        if (e.HasCharacterBecomeHappy && CharacterRoom.Node.Active)
            FlashScreen(UpdateCharacterBackground).OnComplete(() => ContinueAfterMakeoverTask(e));
        else
            ContinueAfterMakeoverTask(e);
    }

    public void HideUIDuringCharacterSpeech() => SetUIHidden(isHidden: true);

    public void ShowUIAfterCharacterSpeech(TutorialStepId speechStep)
    {
        SetUIHidden(isHidden: false);
        // Opens the popup that CanStartNextMakeoverTask held back because this speech was due.
        if (speechStep == TutorialStepId.CharacterLovesRoom && CanAffordMakeoverTask())
            MakeoverTaskPopup.Open(isAutomatic: true);
    }

    private static RewardFlights RewardFlights => CurrentGame.RewardFlights;

    private void ContinueAfterMakeoverTask(HomeScreenEvents.MakeoverZoomOutFinished finishedEvent)
    {
        var isLevelUpPending = User.IsLevelUpPending();
        // A pending level-up suppresses the ad on all the ways below.
        var showsAd = finishedEvent.ShouldShowInterstitial && !isLevelUpPending;
        if (finishedEvent.IsEditingOrVisitingCharacter)
        {
            if (showsAd)
                ShowHomeInterstitial();
            return;
        }

        var canStartNextTask = CanStartNextMakeoverTask(finishedEvent.HasCharacterBecomeHappy);
        var hasRewards = RewardFlights.PendingMakeoverRewards.Count > 0;
        if (hasRewards)
        {
            FlyMakeoverRewards(opensNextTaskPopup: canStartNextTask && !isLevelUpPending, showsAd);
            return;
        }

        if (canStartNextTask)
            MakeoverTaskPopup.Open(isAutomatic: true);
        if (showsAd)
            ShowHomeInterstitial();
    }

    private bool CanStartNextMakeoverTask(bool hasCharacterBecomeHappy)
    {
        var isSpeechDue = hasCharacterBecomeHappy && Tutorials.IsStepPending(TutorialStepId.CharacterLovesRoom);
        return CanAffordMakeoverTask() && !isSpeechDue;
    }

    private void FlyMakeoverRewards(bool opensNextTaskPopup, bool showsAd)
    {
        // Queued rather than opened directly, as the rewards are about to fly.
        if (opensNextTaskPopup)
            PopupManager.OpenWhenIdle<MakeoverTaskPopup>(() => MakeoverTaskPopup.Open(isAutomatic: true));
        RewardFlights.FlyMakeoverRewards();
        if (showsAd)
            ShowInterstitialAfterRewards().FireAndForget();
    }

    private static void ShowHomeInterstitial() =>
        AdController.Instance?.TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen, InterstitialDelayAfterMakeoverMs);

    /// <summary>
    /// True if at least one active task is affordable: with 50 coins, tasks costing 40 and 80 are
    /// enough. False without active tasks.
    /// </summary>
    private bool CanAffordMakeoverTask() => _makeoverData.GetActiveTasks(MakeoverProgress).Exists(task => task.CoinAmount <= User.Coin);

    private async Task ShowInterstitialAfterRewards()
    {
        // Without this frame, an AreRewardsFlying that is still false right after the call would
        // end the next wait at once. That wait is limited to 15 seconds.
        await Async.WaitForNextFrame(DestroyToken);
        await Async.WaitUntil(() => !RewardFlights.AreRewardsFlying, RewardFlightTimeoutSeconds, DestroyToken);
        ShowHomeInterstitial();
    }
}
