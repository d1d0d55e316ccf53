namespace RibbonRoom;

/// <summary>The full-screen rewards show. It holds the parts on screen, picks the behaviour that plays with them, and closes at a tap.</summary>
public sealed class RewardsShowAreaPopup : BasePopup
{
    private const float FadeOutSeconds = 0.3f,
        StarJumpSeconds = 0.8f,
        StarJumpHeight = 1.2f,
        StarIconSize = 0.33f;

    /// <summary>All that is seen of the show.</summary>
    public Group Stage = null!;
    public Picture Background = null!;
    public Button ContinueButton = null!;
    public RibbonView Header = null!;
    public Figure MainAnimation = null!;

    /// <summary>The light behind the chest, or behind the rewards when there is no chest.</summary>
    public Node Rays = null!;
    public Node ConfettiHolder = null!;
    public Node MovingAnimationParent = null!;
    public Label ContinueText = null!;
    public Label TapText = null!;
    public Group LevelUpCanvasGroup = null!;
    public Label LevelText = null!;
    public Picture BoardEventLevelUpStar = null!;

    /// <summary>An event's star with the level just completed. It leaves its icon on the strip and makes way for the new level.</summary>
    public Picture JumpingStar = null!;
    public Label JumpingLevelText = null!;
    public Label LevelUpText = null!;
    public Label RewardsText = null!;

    public AnimationLoop BackgroundLoop = null!;
    public AnimationLoop LevelUpAnim = null!;

    private ShowRequest _request = null!;
    private MainRewardsShowAreaAnimationBase? _animationBehavior;
    private bool _isTapped,
        _isClosing;

    public static bool IsLevelUpShown => PopupManager.GetActivePopups().OfType<RewardsShowAreaPopup>().Any(show => show.IsLevelUp);

    private bool IsLevelUp => _request.Look is LevelUpShowOptions;

    /// <summary>Any key goes on.</summary>
    public override Action BackAction => ContinueButton.Click;

    public override string GetName() =>
        CurrentGame.ShownBoard?.EventEntity is { IsAllLevelsCompleted: true } ? "event-complete-rewards-show-area" : "rewards-show-area";

    public static void Open(ShowRequest request) =>
        PopupManager.Open<RewardsShowAreaPopup>(show => show.Initialize(request), byItself: true, parent: PopupParentType.HeightScaled);

    public void Initialize(ShowRequest request)
    {
        _request = request;
        EventBus<RewardsShowAreaEvent.Opened>.Raise(new());
        request.Opened?.Invoke();
        Begin().Forget();
    }

    /// <summary>The first tap hurries the show or opens its chest, the second closes it. Once all has arrived, one is enough.</summary>
    public void GoOn()
    {
        bool isLast = _isTapped || _animationBehavior?.IsFinished == true;
        if (isLast && MasterController.Instance?.Flights.AreEpisodesSeen == false)
            return;
        _isTapped = true;
        if (isLast)
            End();
        else
            _animationBehavior?.PlaySecondTapAnimation().Forget();
    }

    /// <summary>Lays an event's own badge over the player's star; the last level has no number.</summary>
    public void ShowBoardEventLevel(LevelUpShowOptions look)
    {
        BoardEventLevelUpStar.Sprite = look.Star;
        BoardEventLevelUpStar.Node.Parent!.SetActive(true);
        LevelText.Node.AnchoredPosition = BoardEventLevelUpStar.Node.Parent.AnchoredPosition;
        if (look.IsGrandPrize)
            BoardEventLevelUpStar.Node.SetScale(0.75f);
        LevelText.Node.SetActive(!look.IsGrandPrize);
    }

    public void JumpStarIn(LevelUpShowOptions look)
    {
        var star = JumpingStar.Node;
        var (place, size) = (star.WorldPosition, BoardEventLevelUpStar.Node.Scale);
        EventBus<CollectibleEvent.GetCollectibleImages>.Raise(
            new(CounterKind.BoardEventPoint, icon => star.WorldPosition = icon?.WorldPosition ?? place)
        );
        JumpingStar.Sprite = look.Star;
        JumpingLevelText.Text = look.IsGrandPrize ? "" : $"{look.CompletedLevel}";
        star.SetActive(true);
        star.SetScale(StarIconSize);
        star.Jump(place, StarJumpHeight, 1, StarJumpSeconds).With(Ease.InOutSine);
        star.ScaleTo(size, StarJumpSeconds).With(Ease.OutBack);
    }

    public override bool OpensAtOnce => true;

    public override bool UseBackground() => false;

    /// <summary>What somebody else has put in front of the stage leaves with it.</summary>
    public Node? Extra { get; set; }

    public override void ClosePopupClick()
    {
        EventBus<CanvasEvent.DismissRewardsShowArea>.Raise(new());
        Close();
    }

    /// <summary>A failure in here is logged, and the show can still be closed: what was paid flies then.</summary>
    private async Task Begin()
    {
        MasterController.Instance?.Flights.SetAnimationArea(MovingAnimationParent);
        _animationBehavior = _request.Look.CreateBehavior(this, _request);
        // The level-up chest opens by itself, so one tap is left to close it.
        _isTapped = IsLevelUp;
        await _animationBehavior.Open();
    }

    private void End()
    {
        if (_isClosing)
            return;
        _isClosing = true;
        try
        {
            _request.Closing();
        }
        finally
        {
            // A show that stayed would cover the game for good: it takes no second closing.
            if (!IsDestroyed)
            {
                _animationBehavior?.Close();
                FadeOutStage();
                ClosePopupClick();
            }
        }
    }

    /// <summary>The popup goes at once; its picture stays for a moment under the rewards that fly off.</summary>
    private void FadeOutStage()
    {
        if (RewardLayer.Area is not { } area)
            return;
        Extra?.SetParent(Stage.Node, keepWorld: true);
        Stage.BlocksPointer = false;
        Stage.Node.SetParent(area);
        Stage.Node.MoveToBack();
        Stage
            .Fade(0, FadeOutSeconds)
            .With(Ease.InQuad)
            .OnComplete(() =>
            {
                // Until now a tap was meant for the show, wherever it went.
                Pointer.ForgetKept(Time.RealNow);
                Stage.Node.Destroy();
            });
    }
}
