namespace RibbonRoom;

public partial class HomeUIController : IEventReceiver<MetaEvent.MetaZoomOutFinish>
{
    private const int InterstitialDelayMs = 600;
    private const float LongestWaitForRewards = 15;

    public void OnEvent(MetaEvent.MetaZoomOutFinish e)
    {
        // The room brightens with her mood, and she may have a word to say about it.
        if (e.ChangedToHappy && SceneBackgroundAnimation.Node.Active)
            FlashInReveal(ArrangeBackground).OnComplete(() => GoOnFrom(e));
        else
            GoOnFrom(e);
    }

    /// <summary>Somebody speaks, and has the screen to herself.</summary>
    public void BeginSpeech() => SetHomeUIElements(hide: true);

    public void EndSpeech(TutorialIndex speech)
    {
        SetHomeUIElements(hide: false);
        if (speech == TutorialIndex.CharacterLovesRoom && CanAffordTask())
            MetaTasksPopup.Open(byItself: true);
    }

    private static RewardFlights Flights => MasterController.Instance.Flights;

    private void GoOnFrom(MetaEvent.MetaZoomOutFinish e)
    {
        var task = e.MetaTaskItem;
        var isLevelUpPending = User.TempLevelUpReward != null;
        var isReveal = task != null && task.TaskNo == _metaData.GetRevealTaskNoForLevel(MetaEntity.MetaLevel);
        var offersNext = CanAffordTask() && !(e.ChangedToHappy && Lessons.IsPending(TutorialIndex.CharacterLovesRoom));
        var showsAd = e.TriggerInterstitial && !isLevelUpPending;

        if (task != null && !e.IsEditOrVisit && Flights.MakeoverPrizes.Count > 0)
        {
            if (offersNext && !isLevelUpPending)
                PopupManager.OpenLater<MetaTasksPopup>(() => MetaTasksPopup.Open(byItself: true));
            Flights.FlyMakeoverPrizes();
            if (showsAd)
                WaitForRewardAnimationsAndShowInterstitial().Forget();
            return;
        }

        if (offersNext && !isReveal && !e.IsEditOrVisit)
            MetaTasksPopup.Open(byItself: true);
        if (showsAd)
            RaiseMetaInterstitial();
    }

    private static void RaiseMetaInterstitial() =>
        AdController.Instance?.ShowInterstitial(ReportEvent.TriggerPrefix.Meta, InterstitialDelayMs);

    private bool CanAffordTask() => _metaData.GetActiveMetaTaskItems(MetaEntity).Exists(task => task.CoinAmount <= User.Coin);

    private async Task WaitForRewardAnimationsAndShowInterstitial()
    {
        await Async.NextFrame(Life);
        await Async.Until(() => !Flights.Animating, LongestWaitForRewards, Life);
        RaiseMetaInterstitial();
    }
}
