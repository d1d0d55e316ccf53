using static RibbonRoom.WaterfallAdController;

namespace RibbonRoom;

// The road of an ad from the request to the answer.
public abstract partial class AdController
{
    private const float ReconnectDelaySeconds = 0.2f;

    private string _rewardedAdReason = "",
        _interstitialReason = "";
    private long _adShownTimeMs;
    private bool _isRewardEarned,
        _isResultPending;
    private Vector2 _requestPointerPosition;
    private BubblePause? _bubblePause;

    /// <summary>Of the clip that is under way. It outlives the button that asked for it.</summary>
    private Action? _grantReward;

    /// <summary>Seconds from the end of a clip to its prize.</summary>
    protected virtual float SecondsBeforeReward => 0.1f;

    /// <summary>What is on the screen, or was last.</summary>
    protected AdFormat LastShownAdFormat { get; private set; }

    /// <summary>From its beginning until who asked for it has heard how it ended.</summary>
    private bool IsAdInProgress => _isResultPending || MasterController.Instance.IsAdOpen;

    /// <summary>A network may pay for what was watched without saying so.</summary>
    private bool IsWatchedLongEnough =>
        DateUtils.GetCurrentMilliseconds() - _adShownTimeMs > MasterController.Instance.GameConfig.RewardedAdTime * MsPerSecond;

    /// <summary>Shows a clip and pays for it, or says at the button why none comes.</summary>
    /// <param name="reason">What reports call it.</param>
    /// <param name="grantReward">What was watched is paid, whatever has become of the button by then.</param>
    public static void ShowRewardedOrWarning(Node button, string reason, Action grantReward)
    {
        if (MasterController.Instance.IsAdOpen)
            return;
        var ads = Instance;
        bool isAdReady = ads?.RequestRewardedAd() == true;
        if (isAdReady)
            ads!.ShowRewarded(reason, grantReward);
        else
            ShopHelper.ShowWarning(button, Device.IsOnline ? "key_notready" : "key_no_internet");
    }

    public void ShowRewarded(string reason, Action? grantReward = null)
    {
        // The prize of the one that is open would be lost.
        if (IsAdInProgress)
        {
            PrintLog("There is already a existing ads running");
            return;
        }
        _requestPointerPosition = Pointer.Position;
        _grantReward = grantReward;
        _rewardedAdReason = reason;
        if (SceneState == SceneController.State.TUTORIAL)
        {
            RefuseRewardedAd($"ShowRewarded will not perform. Gameplay status: {SceneState}");
            return;
        }
        var ad = FindAdForRewardedRequest();
        if (ad is null)
        {
            RefuseRewardedAd($"ShowRewarded will not perform. Rewarded not ready. SDK Initialized:  {IsSdkInitialized}");
            return;
        }
        var (kind, unit) = ad.Value;
        if (kind == AdKind.Interstitial)
        {
            _interstitialReason = ReportEvents.ReasonPrefix.Rewarded.Value;
            ShowAd(AdFormat.interstitialRewarded, unit);
        }
        else
            ShowAd(AdFormat.rewarded, unit);
    }

    private void RefuseRewardedAd(string logText)
    {
        PrintLog(logText);
        if (!IsSdkInitialized)
            ConnectToNetwork(ReconnectDelaySeconds).FireAndForget();
        ShowNotReadyWarning();
    }

    /// <summary>The occasion for an interstitial has come. The rules decide.</summary>
    public void TryShowInterstitial(ReportEvents.ReasonPrefix location, int delayMs = 0) =>
        TryShowInterstitialAfterDelay(location, delayMs).FireAndForget();

    /// <summary>The rules forbid an interstitial at this occasion. What is counted is that there was none to show.</summary>
    public void CountMissingInterstitial()
    {
        if (!IsInterstitialAdReady())
            CurrentGame.Player?.CountAdShowInSession(isInterstitial: true, isReady: false);
    }

    /// <summary>Shows an interstitial without asking the rules, if there is one.</summary>
    public void ShowInterstitialIgnoringRules(string reason)
    {
        if (IsAdInProgress || FindReadyUnit(AdKind.Interstitial) is not { } unit)
        {
            PrintLog("Interstitial Ad not ready yet!");
            return;
        }
        _interstitialReason = reason;
        ShowAd(AdFormat.interstitial, unit);
        if (CurrentGame.Player is not { User.SeenFirstAd: false } player)
            return;
        player.User.SeenFirstAd = true;
        EventBus<MetaEvents.FirstAdPlayed>.Raise(new());
        EventBusRaiser.SaveBoard();
    }

    private async Task TryShowInterstitialAfterDelay(ReportEvents.ReasonPrefix location, int delayMs)
    {
        if (delayMs > 0)
            await Async.DelayInRealTime(delayMs / (float)MsPerSecond, DestroyToken);
        else
            await Async.WaitForNextFrame(DestroyToken);
        bool isReady = IsInterstitialAdReady();
        bool isAllowed = CanShowInterstitial(location == ReportEvents.ReasonPrefix.Meta, printLogs: true);
        if (isAllowed || !isReady)
            CurrentGame.Player?.CountAdShowInSession(isInterstitial: true, isAllowed);
        if (!isAllowed)
            return;
        var boardEvent = CurrentGame.ShownBoardData.EventData;
        ShowInterstitialIgnoringRules(boardEvent is null ? location.Value : $"{boardEvent.EventTag}_{location.Value}");
    }

    private void ShowAd(AdFormat format, string unit)
    {
        LastShownAdFormat = format;
        _isRewardEarned = false;
        _adShownTimeMs = DateUtils.GetCurrentMilliseconds();
        CurrentGame.Session.LastAdShownAt = _adShownTimeMs;
        MasterController.Instance.IsAdOpen = true;
        PauseUnlimitedEnergy();
        _bubblePause = Node.AddComponent<BubblePause>();
        if (format == AdFormat.interstitial)
            CurrentGame.Session.BubblePinInterstitialCount++;

        var kind = format == AdFormat.rewarded ? AdKind.Rewarded : AdKind.Interstitial;
        ReportAdStatus(AdStage.ShowRequest, new(AdEventType.Displayed, kind, unit, FindReadyAd(kind, unit)), "request");
        OnAdShowing(kind, unit);
        var request = new AdRequest(
            kind,
            format == AdFormat.interstitial ? _interstitialReason : _rewardedAdReason,
            unit,
            CreateCustomDataForNetwork(kind)
        );
        bool isRequestAccepted = AdNetwork.TryCall(ads => ads.ShowAd(request));
        if (!isRequestAccepted)
            OnAdEvent(new(AdEventType.DisplayFailed, kind, unit, Failure: new("Unspecified", "")));
    }

    /// <summary>Called when the network says that the ad is gone.</summary>
    private async Task OnAdHidden(AdEvent adEvent)
    {
        MasterController.Instance.IsAdOpen = false;
        _isResultPending = true;
        if (LastShownAdFormat == AdFormat.interstitial)
        {
            await Async.WaitForEndOfFrame(DestroyToken);
            ResumeGame();
            DelayNextInterstitial(isAfterRewardedAd: false);
            CountInterstitial(_interstitialReason);
            EventBus<CanvasEvents.InterstitialHidden>.Raise(new());
            return;
        }

        // The network's word on the reward may follow the close.
        using (ScreenInput.Block())
            await Async.DelayInRealTime(SecondsBeforeReward, DestroyToken);
        ResumeGame();
        if (LastShownAdFormat == AdFormat.interstitialRewarded)
        {
            DelayNextInterstitial(isAfterRewardedAd: true);
            if (CurrentGame.Player is { } player)
                player.User.DailyInterstitialCount++;
        }
        GrantRewardIfEarned(adEvent.Ad);
    }

    private void GrantRewardIfEarned(AdInfo? ad)
    {
        bool isEarned = _isRewardEarned || IsWatchedLongEnough;
        _isRewardEarned = false;
        var grantReward = TakeRewardCallback();
        if (grantReward is null)
            return;
        LogManager.Log($"{_rewardedAdReason} RewardedAdDismissed: isWaitingReward: True ,isRewardEarned: {isEarned}");
        if (isEarned)
            Log.RunAndLogErrors(grantReward);
        EventBus<ReportEvents.AdClipClosed>.Raise(
            new(CurrentGame.Player!, _rewardedAdReason, GetNetworkName(ad), ad?.Revenue ?? 0, isEarned, "")
        );
    }

    /// <summary>Nobody is paid for the next clip what this one was to bring.</summary>
    private Action? TakeRewardCallback()
    {
        var grantReward = _grantReward;
        _grantReward = null;
        return grantReward;
    }

    /// <summary>The game ends or starts anew over a clip. What the player has earned by then is paid, for there is no later.</summary>
    public void GrantEarnedRewardBeforeExit()
    {
        if (IsAdInProgress && LastShownAdFormat != AdFormat.interstitial)
            GrantRewardIfEarned(null);
    }

    private void OnAdFailed()
    {
        MasterController.Instance.IsAdOpen = false;
        ResumeGame();
        if (LastShownAdFormat != AdFormat.rewarded)
            DelayNextInterstitial(isAfterRewardedAd: LastShownAdFormat == AdFormat.interstitialRewarded);
        if (LastShownAdFormat != AdFormat.interstitial)
            ShowNotReadyWarning();
    }

    /// <summary>Says where the player has tapped that nothing will come.</summary>
    private void ShowNotReadyWarning()
    {
        var unpaidReward = TakeRewardCallback();
        if (unpaidReward != null)
            LogManager.Log($"{_rewardedAdReason} RewardedAdFailedToShown ");
        MasterController.Instance.CommonFactoryService.WarningTextFactory.ShowNotReadyWarning(
            Camera.ScreenToWorld(_requestPointerPosition)
        );
    }

    private void ResumeGame()
    {
        ResumeUnlimitedEnergy();
        _bubblePause?.RemoveFromNode();
        _bubblePause = null;
        _isResultPending = false;
    }

    private static void CountInterstitial(string reason)
    {
        if (CurrentGame.Player is not { } player)
            return;
        player.User.DailyInterstitialCount++;
        if (ConfigClient.IsTester())
        {
            var testers = player.GetTesterEntity();
            if (reason == ReportEvents.ReasonPrefix.Meta.Value)
                testers.AddToSessionCount(counts => counts.MetaInterstitialCount, 1);
            else if (reason == ReportEvents.ReasonPrefix.ShortTask.Value)
                testers.AddToSessionCount(counts => counts.ShortTaskInterstitialCount, 1);
            else if (reason == ReportEvents.ReasonPrefix.Board.Value)
                testers.AddToSessionCount(counts => counts.NormalTaskInterstitialCount, 1);
        }
        EventBusRaiser.SaveBoard();
    }
}
