namespace VevazAzovaz.Screens;

public partial class HomeUIController : IEventReceiver<MetaEvent.MetaZoomOutFinish>, IEventReceiver<MetaEvent.TutorialTrigger>
{
    private const int InterstitialDelayMs = 600;
    private const float LongestWaitForRewards = 15;

    public void OnEvent(MetaEvent.MetaZoomOutFinish e)
    {
        if (e.ChangedToHappy && SceneBackgroundAnimation.Node.Active && !Lessons.IsPending(TutorialIndex.Tutorial_65))
        {
            FlashInReveal(ArrangeBackground).OnComplete(() => OnEvent(e with { ChangedToHappy = false }));
            return;
        }

        var task = e.MetaTaskItem;
        var isLevelUpPending = User.TempLevelUpReward != null;
        var isReveal = task != null && task.TaskNo == _metaData.GetRevealTaskNoForLevel(MetaEntity.MetaLevel);
        var offersNext = CanAffordTask() && !(e.ChangedToHappy && Lessons.IsPending(TutorialIndex.Tutorial_65));
        var showsAd = e.TriggerInterstitial && !isLevelUpPending;

        if (task != null && !e.IsEditOrVisit && MetaCharacterHandler.Current.GetMetaTaskRewards(task.TaskNo) is { } rewards)
        {
            if (offersNext && !isLevelUpPending)
                PopupManager.ShowMetaTaskOrNewCharacter(false, true, null);
            RewardsShowAreaRaiser.RaiseMetaTaskMiddleReward(rewards, isLevelUpPending);
            if (showsAd)
                WaitForRewardAnimationsAndShowInterstitial().Forget();
            return;
        }

        if (offersNext && !isReveal && !e.IsEditOrVisit)
            PopupManager.ShowMetaTaskOrNewCharacter(false, false, null, byItself: true);
        if (showsAd)
            RaiseMetaInterstitial();
    }

    public void OnEvent(MetaEvent.TutorialTrigger e)
    {
        if (e.OptionalObjects is not [bool hide, ..])
            return;
        if (e.TutorialIndex is TutorialIndex.Tutorial_15 or TutorialIndex.Tutorial_60)
            ClearStage(hide);
        else if (e.TutorialIndex == TutorialIndex.Tutorial_65)
            ChangeRoomInFlash(hide);
    }

    private static void RaiseMetaInterstitial() =>
        EventBus<SDKEvents.ShowInterstitial>.Raise(new(InterstitialDelayMs, IsMeta: true, false, false, false));

    private bool CanAffordTask() => _metaData.GetActiveMetaTaskItems(MetaEntity).Exists(task => task.CoinAmount <= User.Coin);

    private async Task WaitForRewardAnimationsAndShowInterstitial()
    {
        await Async.NextFrame(Life);
        await Async.Until(() => !MasterController.Instance.MasterAnimationController.Animating, LongestWaitForRewards, Life);
        RaiseMetaInterstitial();
    }

    private void ClearStage(bool hide)
    {
        EventBus<MetaEvent.ArrangeMainMenu>.Raise(new(hide));
        SetHomeUIElements(hide, null, 0, true, ScreenType.ANIMATION, false);
    }

    private void ChangeRoomInFlash(bool hide)
    {
        FlashInReveal(() =>
            {
                ArrangeBackground();
                ClearStage(hide);
            })
            .OnComplete(() =>
            {
                if (CanAffordTask())
                    PopupManager.ShowMetaTaskOrNewCharacter(false, false, null, byItself: true);
            });
    }
}
