namespace RibbonRoom;

/// <summary>
/// The popup of the full-screen reward presentation. It contains the views, and <see cref="RewardPresentationBase"/> animates them.
/// </summary>
public sealed class RewardPresentationPopup : BasePopup
{
    private const float FadeOutSeconds = 0.3f,
        BadgeJumpSeconds = 0.8f,
        BadgeJumpHeight = 1.2f,
        BadgeIconScale = 0.33f;

    /// <summary>The group of all visible parts.</summary>
    public Group ContentGroup = null!;
    public Picture Background = null!;
    public Button ContinueButton = null!;
    public RibbonView TitleRibbon = null!;
    public Figure ChestFigure = null!;

    /// <summary>The light behind the chest, or behind the rewards if there is no chest.</summary>
    public Node LightRays = null!;
    public Node ConfettiParent = null!;
    public Node RewardsParent = null!;
    public Label TapToContinueText = null!;
    public Label TapToOpenText = null!;
    public Group LevelUpPanel = null!;
    public Label LevelText = null!;
    public Picture EventLevelBadge = null!;

    /// <summary>The badge with the number of the completed event level.</summary>
    public Picture JumpingEventBadge = null!;
    public Label JumpingBadgeLevelText = null!;
    public Label LevelUpText = null!;
    public Label RewardsText = null!;

    public AnimationPreset BackgroundFadeInAnimation = null!;
    public AnimationPreset LevelUpPanelAnimation = null!;

    private RewardPresentationRequest _request = null!;
    private RewardPresentationBase? _presentation;
    private bool _isTapped,
        _isClosing;

    public static bool IsLevelUpShown =>
        PopupManager.GetActivePopups().OfType<RewardPresentationPopup>().Any(show => show.IsLevelUpPresentation);

    private bool IsLevelUpPresentation => _request.Options is LevelUpPresentationOptions;

    /// <summary>The back key does the same as a click.</summary>
    public override Action EscapeOrOutsideClickAction => ContinueButton.Click;

    public override string GetNameForAnalytics() =>
        CurrentGame.ShownEventRun is { IsAllLevelsCompleted: true } ? "event-complete-rewards-show-area" : "rewards-show-area";

    public static void Open(RewardPresentationRequest request) =>
        PopupManager.Open<RewardPresentationPopup>(
            show => show.Initialize(request),
            isAutomatic: true,
            containerType: PopupContainerType.HeightScaled
        );

    public void Initialize(RewardPresentationRequest request)
    {
        _request = request;
        EventBus<RewardPresentationEvents.RewardPresentationOpened>.Raise(new());
        request.OnOpened?.Invoke();
        StartPresentation().FireAndForget();
    }

    /// <summary>The first click skips the animation or opens the chest, and the next one closes the presentation.</summary>
    public void OnContinueClicked()
    {
        bool closesShow = _isTapped || _presentation?.IsFinished == true;
        if (closesShow && CurrentGame.RewardFlights.WereRewardsDisplayedLongEnough == false)
            return;
        _isTapped = true;
        if (closesShow)
            EndPresentation();
        else
            _presentation?.OnTapped().FireAndForget();
    }

    /// <summary>Shows the event's badge in place of the player's level. The last level has no number.</summary>
    public void ShowEventLevelBadge(LevelUpPresentationOptions options)
    {
        EventLevelBadge.Sprite = options.EventLevelBadge;
        EventLevelBadge.Node.Parent!.SetActive(true);
        LevelText.Node.AnchoredPosition = EventLevelBadge.Node.Parent.AnchoredPosition;
        if (options.IsFinalEventLevel)
            EventLevelBadge.Node.SetScale(0.75f);
        LevelText.Node.SetActive(!options.IsFinalEventLevel);
    }

    public void PlayEventBadgeJump(LevelUpPresentationOptions options)
    {
        var badge = JumpingEventBadge.Node;
        var landingPosition = badge.WorldPosition;
        var landingScale = EventLevelBadge.Node.Scale;
        if (CurrentGame.TaskStrip?.Icons.BoardWeekIcon is { } icon)
            badge.WorldPosition = icon.StarImage.Node.WorldPosition;
        JumpingEventBadge.Sprite = options.EventLevelBadge;
        JumpingBadgeLevelText.Text = options.IsFinalEventLevel ? "" : $"{options.CompletedPlayerOrEventLevel}";
        badge.SetActive(true);
        badge.SetScale(BadgeIconScale);
        badge.Jump(landingPosition, BadgeJumpHeight, jumps: 1, BadgeJumpSeconds).SetEase(Ease.InOutSine);
        badge.ScaleTo(landingScale, BadgeJumpSeconds).SetEase(Ease.OutBack);
    }

    public override bool SkipsOpeningAnimation => true;

    public override bool HasDimBackground() => false;

    /// <summary>A node that another feature displays in front of the presentation, and that fades out together with it.</summary>
    public Node? NodeInFrontOfRewards { get; set; }

    public override void OnCloseClicked()
    {
        EventBus<ScreenEvents.RewardPresentationClosed>.Raise(new());
        Close();
    }

    /// <summary>Starts the presentation. If this throws, the error is logged, and the player can still close the presentation.</summary>
    private async Task StartPresentation()
    {
        CurrentGame.RewardFlights.SetAnimationArea(RewardsParent);
        _presentation = _request.Options.CreatePresentation(this, _request);
        // The level-up chest opens automatically, so the first click already closes the presentation.
        _isTapped = IsLevelUpPresentation;
        await _presentation.PlayOpeningAnimation();
    }

    private void EndPresentation()
    {
        if (_isClosing)
        {
            // The popup is only still open if closing it has failed.
            Close(withoutSound: true);
            return;
        }
        _isClosing = true;
        try
        {
            _request.OnClosing();
        }
        finally
        {
            // Closes the presentation even if OnClosing has thrown. Otherwise the presentation would cover the game for good.
            if (!IsDestroyed)
            {
                Log.RunAndLogErrors(() => _presentation?.MarkFinished());
                Log.RunAndLogErrors(FadeOutContentBehindFlyingRewards);
                OnCloseClicked();
            }
        }
    }

    /// <summary>Closes the popup at once, while its content fades out behind the flying rewards.</summary>
    private void FadeOutContentBehindFlyingRewards()
    {
        if (FlyingRewardsLayer.LayerNode is not { } flyingRewardsLayer)
            return;
        NodeInFrontOfRewards?.SetParent(ContentGroup.Node, keepWorldTransform: true);
        ContentGroup.BlocksPointer = false;
        ContentGroup.Node.SetParent(flyingRewardsLayer);
        ContentGroup.Node.MoveToBack();
        ContentGroup
            .Fade(0, FadeOutSeconds)
            .SetEase(Ease.InQuad)
            .OnComplete(() =>
            {
                // Ignores clicks that the player made before the presentation had disappeared.
                Pointer.DropTapsWithoutTarget(dropAllTapsBeforeTime: Time.RealSeconds);
                ContentGroup.Node.Destroy();
            });
    }
}
