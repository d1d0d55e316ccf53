namespace RibbonRoom;

/// <summary>A toast: a short text that appears at a position and fades out.</summary>
public sealed class WarningText : Component
{
    private const float TotalHorizontalMargin = 40;

    public Label Text = null!;
    public Node Container = null!;
    public AnimationPreset DefaultAnimation = null!;
    public AnimationPreset LoadingScreenAnimation = null!;

    public enum TextStyle
    {
        WhiteBrown,
        Avatar,
    }

    public static Options GetOptions(ItemController.WarningType warningType) =>
        warningType switch
        {
            ItemController.WarningType.KEEP_PLAYING_UNLOCKED => new() { Size = new(650, 200) },
            ItemController.WarningType.NEW_ITEM_FOUND => new() { FontSize = 48, IsShownBriefly = true },
            _ => new(),
        };

    public static string GetWarningText(ItemController.WarningType warningType) =>
        Localizer.GetText(
            warningType switch
            {
                ItemController.WarningType.RECHARGING => "key_warning_recharging",
                ItemController.WarningType.BOARD_FULL => "key_warning_boardfull",
                ItemController.WarningType.FULL => "key_warning_full",
                ItemController.WarningType.BUBBLE => "key_warning_bubble",
                ItemController.WarningType.LOCKED => "key_warning_locked",
                ItemController.WarningType.ONLY1CHEST => "key_warning_only1chest",
                ItemController.WarningType.FULLY_CHARGED => "key_warning_fully_charged",
                ItemController.WarningType.CANNOT_MERGE => "key_warning_cannot_dezov",
                ItemController.WarningType.CAN_NOT_STORE_INVENTORY => "key_can_not_store_inventory",
                ItemController.WarningType.NEW_ITEM_FOUND => "key_new_item",
                ItemController.WarningType.KEEP_PLAYING_UNLOCKED => "key_keepplayingtounlock",
                ItemController.WarningType.COMMON_JOKER_CARD => "key_warning_pick_common_joker_card",
                _ => $"{warningType}",
            }
        );

    public void Show(Vector2 position, string text, Options options)
    {
        Text.MinFontScale = options.HasFixedFontSize ? 1 : 0.7f;
        ApplyOptions(text, options);
        ScreenUtils.MoveNodeAndKeepOnScreen(Container, position);
        // A wrapped text stays visible for longer, because it takes longer to read.
        var wasWrappedToFitScreen = Text.Wrap && !options.WrapsText;
        var loop =
            options.IsShownBriefly ? AnimationPreset.GetByName("BriefToast")
            : wasWrappedToFitScreen ? AnimationPreset.GetByName("LongToast")
            : DefaultAnimation;
        PlayAnimation(loop, options);
    }

    public void ShowOnLoadingScreen(Vector2 position, string text, Options options)
    {
        ApplyOptions(text, options);
        Container.WorldPosition = position;
        PlayAnimation(LoadingScreenAnimation, options);
    }

    public void SetLayerAndOrder(bool isTutorialActive) =>
        SetLayerAndOrder(
            isTutorialActive ? new LayerAndOrder(SortingLayerManager.DefaultLayer, 60) : new(SortingLayerManager.BoardCloudLayer, 1)
        );

    public void SetLayerAndOrder(LayerAndOrder layerAndOrder) => SortingLayerManager.SetLayerAndOrder(Node, layerAndOrder);

    private void ApplyOptions(string text, Options options)
    {
        Container.KillTweens();
        Container.Scale = Vector2.One;
        Container.Size = options.Size;
        Text.ApplyNamedStyle(options.TextStyle == TextStyle.Avatar ? "toast-rose" : "toast");
        Text.Text = text;
        Text.FontSize = options.FontSize;
        Text.Wrap = options.WrapsText;
        FitContainerToText(options);
        SetLayerAndOrder(options.LayerAndOrder);
        Container.SetActive(true);
    }

    // Adapts the container to the text. The text is wrapped only if it is wider than the screen.
    private void FitContainerToText(Options options)
    {
        var sizeWithMargins = Text.PreferredSize + new Vector2(TotalHorizontalMargin, 0);
        if (options.FitsSizeToText)
            Container.Size = sizeWithMargins;
        else if (!Text.Wrap)
        {
            Container.Size = options.Size.WithX(Math.Clamp(sizeWithMargins.X, options.Size.X, Screen.Width));
            Text.Wrap = sizeWithMargins.X > Screen.Width;
        }
    }

    private void PlayAnimation(AnimationPreset loop, Options options)
    {
        loop.StartAnimation(Container, Text).OnComplete(() => Container.SetActive(false)).OnComplete(options.OnFinished);
        // Hides the text until the animation starts in the next frame.
        Text.Alpha = 0;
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
        public LayerAndOrder LayerAndOrder = new(SortingLayerManager.TopLayer, 1);
        public bool FitsSizeToText;

        /// <summary>If true, the toast does not move and disappears early, so that it does not cover what it refers to.</summary>
        public bool IsShownBriefly;

        public static Options Default => new();

        public static Options Large => new() { WrapsText = true, Size = new(600, 200) };
    }
}
