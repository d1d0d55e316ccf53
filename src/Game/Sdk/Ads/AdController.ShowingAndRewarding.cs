namespace RibbonRoom;

// Shows ads, from the request until the reward is granted.
public abstract partial class AdController
{
    private long _adStartTimeMs;
    private bool _isRewardEarned,
        _isAdResultPending;
    private Vector2 _pointerPositionAtAdRequest;
    private GamePauseDuringAd? _gamePause;

    /// <summary>
    /// The callback that grants the reward of the current rewarded ad. The callback is stored here, because the button that requested the
    /// ad may be destroyed.
    /// </summary>
    private Action? _rewardCallback;

    protected virtual float SecondsBetweenAdEndAndReward => 0.1f;

    protected ShownAd ShownAd { get; } = new();

    /// <summary>True from the start of an ad until the game has handled its result.</summary>
    public bool IsAdInProgress => _isAdResultPending || GameRoot.Instance.IsAdOpen;

    /// <summary>True if the ad was open long enough to earn its reward, even if the ad network did not report a reward.</summary>
    private bool WasAdWatchedLongEnough =>
        DateUtils.GetCurrentUnixMilliseconds() - _adStartTimeMs > CurrentGame.GameConfig.RewardedAdTime * InterstitialRules.MsPerSecond;

    /// <summary>Shows a rewarded ad and then grants the reward. If no ad is available, shows a warning at the button instead.</summary>
    /// <param name="grantReward">Grants the reward. Called even if the button is destroyed by then.</param>
    public static void ShowRewardedAdOrWarning(Node clickedButton, string reason, Action grantReward)
    {
        if (GameRoot.Instance.IsAdOpen)
            return;
        var ads = Instance;
        bool isAdReady = ads?.CountRewardedAdRequestAndCheckIfReady() == true;
        if (isAdReady)
            ads!.ShowRewardedAd(reason, grantReward);
        else
            ShopHelper.ShowWarningAtNode(clickedButton, Device.IsOnline ? "key_notready" : "key_no_internet");
    }

    public void ShowRewardedAd(string reason, Action? grantReward = null)
    {
        // Refuses the request while an ad is in progress, because a second ad would overwrite the reward of the first.
        if (IsAdInProgress)
        {
            LogAdMessage("There is already a existing ads running");
            return;
        }
        _pointerPositionAtAdRequest = Pointer.Position;
        _rewardCallback = grantReward;
        ShownAd.RewardedAdReason = reason;
        if (SceneState == BoardSceneController.State.TUTORIAL)
        {
            RefuseRewardedAd($"ShowRewarded will not perform. Gameplay status: {SceneState}");
            return;
        }
        var ad = FindReadyAdForRewardedAdRequest();
        if (ad is null)
        {
            RefuseRewardedAd($"ShowRewarded will not perform. Rewarded not ready. SDK Initialized:  {IsSdkInitialized}");
            return;
        }
        var (kind, unit) = ad.Value;
        if (kind == AdKind.Interstitial)
            ShowInterstitialInsteadOfRewardedAd(unit);
        else
            ShowAd(AdFormat.rewarded, unit);
    }

    private void ShowInterstitialInsteadOfRewardedAd(string unitId)
    {
        ShownAd.InterstitialReason = AnalyticsEvents.AnalyticsReasonPrefix.RewardedAd.Text;
        ShowAd(AdFormat.interstitialRewarded, unitId);
    }

    private void RefuseRewardedAd(string logText)
    {
        LogAdMessage(logText);
        if (!IsSdkInitialized)
            ConnectToAdNetwork(ReconnectDelaySeconds).FireAndForget();
        ShowAdNotReadyWarning();
    }

    /// <summary>Shows an interstitial after a delay, if the rules allow it.</summary>
    public void TryShowInterstitial(AnalyticsEvents.AnalyticsReasonPrefix reasonPrefix, int delayMs = 0) =>
        TryShowInterstitialAfterDelay(reasonPrefix, delayMs).FireAndForget();

    /// <summary>
    /// If no interstitial is loaded, counts this for the session report. Call this when the rules forbid an interstitial.
    /// </summary>
    public void CountInterstitialAsMissingIfNotLoaded()
    {
        if (!IsInterstitialAdReady())
            InterstitialCounts.CountRequest(isAdReady: false);
    }

    /// <summary>Shows an interstitial without checking the rules, if one is loaded.</summary>
    public void ShowInterstitialWithoutRuleCheck(string reason)
    {
        if (IsAdInProgress || FindReadyAdUnitId(AdKind.Interstitial) is not { } unit)
        {
            LogAdMessage("Interstitial Ad not ready yet!");
            return;
        }
        ShownAd.InterstitialReason = reason;
        ShowAd(AdFormat.interstitial, unit);
        if (CurrentGame.Player is { User.SeenFirstAd: false } player)
            InterstitialCounts.MarkFirstInterstitialAsSeen(player);
    }

    private async Task TryShowInterstitialAfterDelay(AnalyticsEvents.AnalyticsReasonPrefix reasonPrefix, int delayMs)
    {
        if (delayMs > 0)
            await Async.DelayInRealTime(delayMs / (float)InterstitialRules.MsPerSecond, DestroyToken);
        else
            await Async.WaitForNextFrame(DestroyToken);
        if (!InterstitialRules.CanShowInterstitial(reasonPrefix == AnalyticsEvents.AnalyticsReasonPrefix.HomeScreen, logsBlockReason: true))
        {
            CountInterstitialAsMissingIfNotLoaded();
            return;
        }
        InterstitialCounts.CountRequest(isAdReady: true);
        var boardEvent = CurrentGame.ShownBoardData.EventData;
        ShowInterstitialWithoutRuleCheck(boardEvent is null ? reasonPrefix.Text : $"{boardEvent.EventTag}_{reasonPrefix.Text}");
    }

    private void ShowAd(AdFormat format, string unitId)
    {
        ShownAd.Format = format;
        _isRewardEarned = false;
        _adStartTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        CurrentGame.ProgramSession.LastAdShownAt = _adStartTimeMs;
        GameRoot.Instance.IsAdOpen = true;
        _gamePause ??= new(Node);
        Log.RunAndLogErrors(_gamePause.Pause);
        if (format == AdFormat.interstitial)
            CurrentGame.ProgramSession.ShownInterstitialCount++;

        var (kind, reason) = format switch
        {
            AdFormat.rewarded => (AdKind.Rewarded, ShownAd.RewardedAdReason),
            AdFormat.interstitialRewarded => (AdKind.Interstitial, ShownAd.RewardedAdReason),
            _ => (AdKind.Interstitial, ShownAd.InterstitialReason),
        };
        Log.RunAndLogErrors(() => Reporter.ReportAdRequest(AdStage.ShowRequest, kind, unitId, FindReadyAd(kind, unitId)));
        Log.RunAndLogErrors(() => OnAdShowing(kind, unitId));
        var isRequestAccepted = false;
        Log.RunAndLogErrors(() => isRequestAccepted = RequestAdFromNetwork(kind, unitId, reason));
        if (!isRequestAccepted)
            ReactToAdEvent(new(AdEventType.DisplayFailed, kind, unitId, Failure: new("Unspecified", "")));
    }

    /// <summary>Returns false if the network cannot show the ad.</summary>
    private bool RequestAdFromNetwork(AdKind kind, string unitId, string reason)
    {
        var request = new AdRequest(kind, reason, unitId, Reporter.CreatePlayerDataForAdNetwork(kind));
        return AdNetwork.TryCallPlugin(ads => ads.ShowAd(request));
    }

    private async Task OnAdHidden(AdEvent adEvent)
    {
        GameRoot.Instance.IsAdOpen = false;
        _isAdResultPending = true;
        if (ShownAd.Format == AdFormat.interstitial)
            await ResumeAfterInterstitial();
        else
            await ResumeAfterRewardedAd(adEvent.Ad);
    }

    private async Task ResumeAfterInterstitial()
    {
        await Async.WaitForEndOfFrame(DestroyToken);
        ResumeGameAfterAd();
        InterstitialRules.DelayNextInterstitial(isAfterRewardedAd: false);
        InterstitialCounts.CountShownInterstitial(ShownAd.InterstitialReason);
        EventBus<ScreenEvents.InterstitialAdClosed>.Raise(new());
    }

    private async Task ResumeAfterRewardedAd(AdInfo? ad)
    {
        // Waits a moment, because the network may report the reward shortly after the ad was closed.
        using (InputBlocker.Block())
            await Async.DelayInRealTime(SecondsBetweenAdEndAndReward, DestroyToken);
        Log.RunAndLogErrors(ResumeGameAfterAd);
        bool wasInterstitialShownInstead = ShownAd.Format == AdFormat.interstitialRewarded;
        if (wasInterstitialShownInstead)
        {
            InterstitialRules.DelayNextInterstitial(isAfterRewardedAd: true);
            if (CurrentGame.Player is { } player)
                player.User.DailyInterstitialCount++;
        }
        GrantRewardIfEarned(ad);
    }

    private void GrantRewardIfEarned(AdInfo? ad)
    {
        bool isEarned = _isRewardEarned || WasAdWatchedLongEnough;
        _isRewardEarned = false;
        var grantReward = TakePendingRewardCallback();
        if (grantReward is null)
            return;
        LogManager.Log($"{ShownAd.RewardedAdReason} RewardedAdDismissed: isWaitingReward: True ,isRewardEarned: {isEarned}");
        if (isEarned)
            Log.RunAndLogErrors(grantReward);
        EventBus<AnalyticsEvents.AdClipClosed>.Raise(
            new(CurrentGame.Player!, ShownAd.RewardedAdReason, Reporter.GetAdNetworkName(ad), ad?.Revenue ?? 0, isEarned, "")
        );
    }

    /// <summary>Returns the reward of the current ad and removes it, so that the next ad cannot grant it again.</summary>
    private Action? TakePendingRewardCallback()
    {
        var grantReward = _rewardCallback;
        _rewardCallback = null;
        return grantReward;
    }

    /// <summary>
    /// Grants the reward of the current ad if the player has already earned it. Called when the game closes or restarts during an ad.
    /// </summary>
    public void GrantEarnedRewardBeforeExit()
    {
        if (IsAdInProgress && ShownAd.Format != AdFormat.interstitial)
            GrantRewardIfEarned(null);
    }

    private void OnAdFailed()
    {
        GameRoot.Instance.IsAdOpen = false;
        Log.RunAndLogErrors(ResumeGameAfterAd);
        if (ShownAd.Format != AdFormat.rewarded)
            InterstitialRules.DelayNextInterstitial(isAfterRewardedAd: ShownAd.Format == AdFormat.interstitialRewarded);
        if (ShownAd.Format != AdFormat.interstitial)
            ShowAdNotReadyWarning();
    }

    /// <summary>Warns the player that no ad is available. The warning appears at the position of the player's click.</summary>
    private void ShowAdNotReadyWarning()
    {
        var unpaidReward = TakePendingRewardCallback();
        if (unpaidReward != null)
            LogManager.Log($"{ShownAd.RewardedAdReason} RewardedAdFailedToShown ");
        CurrentGame.WarningTexts.ShowAdNotReadyWarning(Camera.ScreenToWorld(_pointerPositionAtAdRequest));
    }

    private void ResumeGameAfterAd()
    {
        _isAdResultPending = false;
        _gamePause?.Resume();
    }
}
