using static RibbonRoom.WaterfallAdController;

namespace RibbonRoom;

// The road of an ad from the request to the answer.
public abstract partial class AdController
{
    private const float RetrySeconds = 0.2f;

    private string _rewardedTrigger = "",
        _interstitialTrigger = "";
    private long _shownAt;
    private bool _rewardedAdEarned,
        _isAnswerDue;
    private Vector2 _askedAt;
    private BubblePause? _bubblePause;

    /// <summary>Of the clip that is under way. It outlives the button that asked for it.</summary>
    private Action? _prize;

    /// <summary>Seconds from the end of a clip to its prize.</summary>
    protected virtual float AnswerDelay => 0.1f;

    /// <summary>What is on the screen, or was last.</summary>
    protected AdFormat LastSeenAdFormat { get; private set; }

    /// <summary>From its beginning until who asked for it has heard how it ended.</summary>
    private bool IsAdUnderWay => _isAnswerDue || MasterController.Instance.IsAdsOpened;

    /// <summary>A network may pay for what was watched without saying so.</summary>
    private bool IsWatchedLongEnough =>
        DateUtils.CurrentMillisecond() - _shownAt > MasterController.Instance.GameConfig.RewardedAdTime * SecondMs;

    /// <summary>Shows a clip and pays for it, or says at the button why none comes.</summary>
    /// <param name="trigger">What reports call it.</param>
    /// <param name="prize">What was watched is paid, whatever has become of the button by then.</param>
    public static void Watch(Node button, string trigger, Action prize)
    {
        if (MasterController.Instance.IsAdsOpened)
            return;
        if (Instance is { } ads && ads.AskForRewarded())
            ads.ShowRewarded(trigger, prize);
        else
            ShopHandler.Warn(button, Device.IsOnline ? "key_notready" : "key_no_internet");
    }

    public void ShowRewarded(string trigger, Action? prize = null)
    {
        // The prize of the one that is open would be lost.
        if (IsAdUnderWay)
        {
            PrintLog("There is already a existing ads running");
            return;
        }
        (_askedAt, _prize, _rewardedTrigger) = (Pointer.Position, prize, trigger);
        if (GameState != SceneController.State.TUTORIAL && ChooseRewarded() is var (kind, unit))
        {
            if (kind == AdKind.Interstitial)
                _interstitialTrigger = ReportEvent.TriggerPrefix.Rewarded.Value;
            Show(kind == AdKind.Interstitial ? AdFormat.interstitialRewarded : AdFormat.rewarded, unit);
            return;
        }
        PrintLog(
            GameState == SceneController.State.TUTORIAL
                ? $"ShowRewarded will not perform. Gameplay status: {GameState}"
                : $"ShowRewarded will not perform. Rewarded not ready. SDK Initialized:  {IsSdkInitialized}"
        );
        if (!IsSdkInitialized)
            Connect(RetrySeconds).Forget();
        Refuse();
    }

    /// <summary>The occasion for an interstitial has come. The rules decide.</summary>
    public void ShowInterstitial(ReportEvent.TriggerPrefix place, int delayMs = 0) => ShowInterstitialAfter(place, delayMs).Forget();

    /// <summary>The rules forbid an interstitial at this occasion. What is counted is that there was none to show.</summary>
    public void PassOverInterstitial()
    {
        if (!IsInterstitialAdReady())
            CurrentGame.Player?.UpdateSessionAdShowAnalyticsData(isInterstitial: true, isReady: false);
    }

    /// <summary>Shows an interstitial without asking the rules, if there is one.</summary>
    public void ShowInterstitialNow(string trigger)
    {
        if (IsAdUnderWay || FindUnit(AdKind.Interstitial) is not { } unit)
        {
            PrintLog("Interstitial Ad not ready yet!");
            return;
        }
        _interstitialTrigger = trigger;
        Show(AdFormat.interstitial, unit);
        if (CurrentGame.Player is not { User.SeenFirstAd: false } player)
            return;
        player.User.SeenFirstAd = true;
        EventBus<MetaEvent.FirstAdPlayed>.Raise(new());
        EventBusRaiser.SaveBoard();
    }

    private async Task ShowInterstitialAfter(ReportEvent.TriggerPrefix place, int delayMs)
    {
        if (delayMs > 0)
            await Async.RealDelay(delayMs / (float)SecondMs, Life);
        else
            await Async.NextFrame(Life);
        bool isReady = IsInterstitialAdReady(),
            isAllowed = CanInterstitialBeShown(place == ReportEvent.TriggerPrefix.Meta, printLogs: true);
        if (isAllowed || !isReady)
            CurrentGame.Player?.UpdateSessionAdShowAnalyticsData(isInterstitial: true, isAllowed);
        if (isAllowed)
            ShowInterstitialNow(CurrentGame.ShownBoardData.EventData is { } boardEvent ? $"{boardEvent.EventTag}_{place.Value}" : place.Value);
    }

    private void Show(AdFormat format, string unit)
    {
        (LastSeenAdFormat, _rewardedAdEarned) = (format, false);
        _shownAt = CurrentGame.Session.LastAdShownAt = DateUtils.CurrentMillisecond();
        MasterController.Instance.IsAdsOpened = true;
        HoldUnlimitedEnergy();
        _bubblePause = Node.Add<BubblePause>();
        if (format == AdFormat.interstitial)
            CurrentGame.Session.BubblePinInterstitialCount++;

        var kind = format == AdFormat.rewarded ? AdKind.Rewarded : AdKind.Interstitial;
        RaiseAdStatus(AdStage.ShowRequest, new(AdEventType.Displayed, kind, unit, ReadyAd(kind, unit)), "request");
        OnShow(kind, unit);
        var request = new AdRequest(
            kind,
            format == AdFormat.interstitial ? _interstitialTrigger : _rewardedTrigger,
            unit,
            GetAdCustomData(kind)
        );
        if (!Ads.Tell(ads => ads.Show(request)))
            OnNotice(new(AdEventType.DisplayFailed, kind, unit, Failure: new("Unspecified", "")));
    }

    /// <summary>Called when the network says that the ad is gone.</summary>
    private async Task Close(AdEvent notice)
    {
        (MasterController.Instance.IsAdsOpened, _isAnswerDue) = (false, true);
        if (LastSeenAdFormat == AdFormat.interstitial)
        {
            await Async.EndOfFrame(Life);
            ReleaseGame();
            ResetInterstitialTime(rewarded: false);
            CountInterstitial(_interstitialTrigger);
            EventBus<CanvasEvent.InterstitialHidden>.Raise(new());
            return;
        }

        // The network's word on the reward may follow the close.
        using (ScreenInput.Hold())
            await Async.RealDelay(AnswerDelay, Life);
        ReleaseGame();
        if (LastSeenAdFormat == AdFormat.interstitialRewarded)
        {
            ResetInterstitialTime(rewarded: true);
            if (CurrentGame.Player is { } player)
                player.User.DailyInterstitialCount++;
        }
        Answer(notice.Ad);
    }

    private void Answer(AdInfo? ad)
    {
        bool isEarned = _rewardedAdEarned || IsWatchedLongEnough;
        _rewardedAdEarned = false;
        if (TakePrize() is not { } prize)
            return;
        LogManager.Log($"{_rewardedTrigger} RewardedAdDismissed: isWaitingReward: True ,isRewardEarned: {isEarned}");
        if (isEarned)
            Log.Guard(prize);
        EventBus<ReportEvent.RewardedDismiss>.Raise(new(CurrentGame.Player!, _rewardedTrigger, NetworkOf(ad), ad?.Revenue ?? 0, isEarned, ""));
    }

    /// <summary>Nobody is paid for the next clip what this one was to bring.</summary>
    private Action? TakePrize()
    {
        (var prize, _prize) = (_prize, null);
        return prize;
    }

    /// <summary>The game ends or starts anew over a clip. What the player has earned by then is paid, for there is no later.</summary>
    public void AnswerBeforeTheEnd()
    {
        if (IsAdUnderWay && LastSeenAdFormat != AdFormat.interstitial)
            Answer(null);
    }

    private void Fail()
    {
        MasterController.Instance.IsAdsOpened = false;
        ReleaseGame();
        if (LastSeenAdFormat != AdFormat.rewarded)
            ResetInterstitialTime(rewarded: LastSeenAdFormat == AdFormat.interstitialRewarded);
        if (LastSeenAdFormat != AdFormat.interstitial)
            Refuse();
    }

    /// <summary>Says where the player has tapped that nothing will come.</summary>
    private void Refuse()
    {
        if (TakePrize() != null)
            LogManager.Log($"{_rewardedTrigger} RewardedAdFailedToShown ");
        MasterController.Instance.CommonFactoryService.WarningTextFactory.ThrowNotReady(Camera.ToWorld(_askedAt));
    }

    private void ReleaseGame()
    {
        ReleaseUnlimitedEnergy();
        _bubblePause?.Remove();
        (_bubblePause, _isAnswerDue) = (null, false);
    }

    private static void CountInterstitial(string trigger)
    {
        if (CurrentGame.Player is not { } player)
            return;
        player.User.DailyInterstitialCount++;
        if (ConfigClient.IsTester())
        {
            var testers = player.GetTesterEntity();
            if (trigger == ReportEvent.TriggerPrefix.Meta.Value)
                testers.Count(counts => counts.MetaInterstitialCount, 1);
            else if (trigger == ReportEvent.TriggerPrefix.ShortTask.Value)
                testers.Count(counts => counts.ShortTaskInterstitialCount, 1);
            else if (trigger == ReportEvent.TriggerPrefix.Board.Value)
                testers.Count(counts => counts.NormalTaskInterstitialCount, 1);
        }
        EventBusRaiser.SaveBoard();
    }
}
