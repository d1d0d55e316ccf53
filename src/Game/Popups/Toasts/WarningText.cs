namespace RibbonRoom;

/// <summary>A toast: a short text that appears at a position and fades out.</summary>
public sealed class WarningText : Component
{
    private const float TotalHorizontalMargin = 40;

    public Label Text = null!;
    public Node Container = null!;
    public Group ContainerGroup = null!;
    public Node Plate = null!;
    public AnimationPreset DefaultAnimation = null!;
    public AnimationPreset LoadingScreenAnimation = null!;

    public enum TextStyle
    {
        WhiteBrown,
        Avatar,
    }

    public static Options GetOptions(BoardWarningType warningType) =>
        warningType switch
        {
            BoardWarningType.KEEP_PLAYING_UNLOCKED => new() { Size = new(650, 200) },
            BoardWarningType.NEW_ITEM_FOUND => new() { FontSize = 48, IsShownBriefly = true },
            _ => new(),
        };

    public static string GetWarningText(BoardWarningType warningType) =>
        Localizer.GetText(
            warningType switch
            {
                BoardWarningType.RECHARGING => "key_warning_recharging",
                BoardWarningType.BOARD_FULL => "key_warning_boardfull",
                BoardWarningType.FULL => "key_warning_full",
                BoardWarningType.BUBBLE => "key_warning_bubble",
                BoardWarningType.LOCKED => "key_warning_locked",
                BoardWarningType.ONLY1CHEST => "key_warning_only1chest",
                BoardWarningType.FULLY_CHARGED => "key_warning_fully_charged",
                BoardWarningType.CANNOT_MERGE => "key_warning_cannot_dezov",
                BoardWarningType.CAN_NOT_STORE_INVENTORY => "key_can_not_store_inventory",
                BoardWarningType.NEW_ITEM_FOUND => "key_new_item",
                BoardWarningType.KEEP_PLAYING_UNLOCKED => "key_keepplayingtounlock",
                BoardWarningType.COMMON_JOKER_CARD => "key_warning_pick_common_joker_card",
                _ => $"{warningType}",
            }
        );

    public void Show(Vector2 position, string text, Options options)
    {
        Text.MinFontScale = options.HasFixedFontSize ? 1 : 0.7f;
        ApplyOptionsAndWrapTooWideText(text, options);
        ScreenUtils.MoveNodeAndKeepOnScreen(Container, position);
        // A long text stays visible for longer, because it takes longer to read.
        var wasWrappedToFitScreen = Text.Wrap && !options.WrapsText;
        var animation =
            options.IsShownBriefly ? AnimationPreset.GetByName("BriefToast")
            : wasWrappedToFitScreen || options.IsSentence ? AnimationPreset.GetByName("LongToast")
            : DefaultAnimation;
        PlayAnimation(animation, options);
    }

    public void ShowOnLoadingScreen(Vector2 position, string text, Options options)
    {
        ApplyOptionsAndWrapTooWideText(text, options);
        Container.WorldPosition = position;
        PlayAnimation(LoadingScreenAnimation, options);
    }

    public void HideBehindNextToast()
    {
        Text.Enabled = false;
        Plate.SetActive(false);
    }

    public void SetLayerAndOrder(bool isTutorialActive) =>
        SetLayerAndOrder(isTutorialActive ? new SortingLayerAndOrder(SortingLayer.Default, 60) : new(SortingLayer.BoardCloud, 1));

    public void SetLayerAndOrder(SortingLayerAndOrder layerAndOrder) => SortingLayerManager.SetLayerAndOrder(Node, layerAndOrder);

    private void ApplyOptionsAndWrapTooWideText(string text, Options options)
    {
        Container.KillTweens();
        Container.Scale = Vector2.One;
        Container.Size = options.Size;
        Text.ApplyNamedStyle(options.TextStyle == TextStyle.Avatar ? "toast-rose" : "toast");
        Text.Text = text;
        Text.FontSize = options.FontSize;
        Text.Wrap = options.WrapsText;
        Plate.SetActive(options.IsSentence);
        FitContainerToText(options);
        SetLayerAndOrder(options.SortingLayerAndOrder);
        Container.SetActive(true);
    }

    // Adapts the container to the text. The text is wrapped only if it is wider than the screen.
    private void FitContainerToText(Options options)
    {
        var sizeWithMargins = Text.TextSizeWithoutShrinking + new Vector2(TotalHorizontalMargin, 0);
        if (options.FitsSizeToText)
            Container.Size = sizeWithMargins;
        else if (!Text.Wrap)
        {
            Container.Size = options.Size.WithX(Math.Clamp(sizeWithMargins.X, options.Size.X, Screen.Width));
            Text.Wrap = sizeWithMargins.X > Screen.Width;
        }
    }

    private void PlayAnimation(AnimationPreset animation, Options options)
    {
        animation.StartAnimation(Container, ContainerGroup).OnComplete(() => Container.SetActive(false)).OnComplete(options.OnFinished);
        // Hides the toast until the animation starts in the next frame.
        ContainerGroup.Alpha = 0;
    }

    /// <summary>The appearance of a toast, and an action to run when it ends.</summary>
    public sealed record Options
    {
        public Vector2 Size = new(320, 200);
        public Action? OnFinished;
        public TextStyle TextStyle;
        public bool WrapsText;
        public bool HasFixedFontSize;
        public int FontSize = 60;
        public SortingLayerAndOrder SortingLayerAndOrder = new(SortingLayer.TopLayer, 1);
        public bool FitsSizeToText;

        /// <summary>If true, the toast has a dark plate and stays visible for longer, so that the player can read a whole sentence.</summary>
        public bool IsSentence;

        /// <summary>If true, the toast does not move and disappears early, so that it does not cover what it refers to.</summary>
        public bool IsShownBriefly;

        public static Options Default => new();

        public static Options Large => new() { WrapsText = true, Size = new(600, 200) };

        public static Options Sentence =>
            new()
            {
                IsSentence = true,
                FontSize = 48,
                FitsSizeToText = true,
            };
    }
}
