namespace RibbonRoom;

/// <summary>A toast: a few words that pop up somewhere, float and fade.</summary>
public sealed class WarningText : Component
{
    public Label Text = null!;
    public Node WarningContainer = null!;
    public AnimationLoop WarningLoop = null!;
    public AnimationLoop SplashWarningLoop = null!;

    public enum MaterialOption
    {
        WhiteBrown,
        Avatar,
    }

    public static Options GetOptionsByWarningType(ItemController.WarningType warningType) =>
        warningType switch
        {
            ItemController.WarningType.KEEP_PLAYING_UNLOCKED => new() { SizeDelta = new(650, 200) },
            ItemController.WarningType.NEW_ITEM_FOUND => new() { FontSize = 48, IsBrief = true },
            _ => new(),
        };

    public static string GetTextByWarningType(ItemController.WarningType warningType) =>
        Localizer.Text(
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

    public void ThrowWithOptions(Vector2 position, string text, Options options)
    {
        Text.Shrink = options.DisableAutosize ? 1 : 0.7f;
        Dress(text, options);
        ScreenUtils.FitTransformToScreen(WarningContainer, position);
        // Such a sentence takes longer to read.
        var isLong = Text.Wrap && !options.EnableWrapping;
        Play(
            options.IsBrief ? AnimationLoop.Named("BriefToast")
                : isLong ? AnimationLoop.Named("LongToast")
                : WarningLoop,
            options
        );
    }

    public void ThrowSplash(Vector2 position, string text, Options options)
    {
        Dress(text, options);
        WarningContainer.WorldPosition = position;
        Play(SplashWarningLoop, options);
    }

    public void SetSorting(bool tutorial) =>
        SetSorting(tutorial ? new SortingData(SortingLayerManager.Default, 60) : new(SortingLayerManager.BoardCloud, 1));

    public void SetSorting(SortingData sortingData) => SortingLayerManager.SetObjectSortingData(Node, sortingData);

    private void Dress(string text, Options options)
    {
        WarningContainer.KillTweens();
        (WarningContainer.Scale, WarningContainer.Size) = (Vector2.One, options.SizeDelta);
        Text.ApplyStyle(options.MaterialOption == MaterialOption.Avatar ? "toast-rose" : "toast");
        (Text.Text, Text.FontSize, Text.Wrap) = (text, options.FontSize, options.EnableWrapping);
        // One line is never squeezed: its rectangle gives way instead, and what is wider than the screen gets a second one.
        var size = Text.PreferredSize + new Vector2(40, 0);
        if (options.IsDynamicSizeDelta)
            WarningContainer.Size = size;
        else if (!Text.Wrap)
        {
            WarningContainer.Size = options.SizeDelta.WithX(Math.Clamp(size.X, options.SizeDelta.X, Screen.Width));
            Text.Wrap = size.X > Screen.Width;
        }
        SetSorting(options.SortingData);
        WarningContainer.SetActive(true);
    }

    private void Play(AnimationLoop loop, Options options)
    {
        loop.StartAnim(WarningContainer, Text).OnComplete(() => WarningContainer.SetActive(false)).OnComplete(options.CallBack);
        // The loop begins a frame later; until then nothing is to be seen.
        Text.Alpha = 0;
    }

    /// <summary>How one toast looks, and whom it tells when it is over.</summary>
    public sealed record Options
    {
        public Vector2 SizeDelta = new(320, 200);
        public Action? CallBack;
        public MaterialOption MaterialOption;
        public bool EnableWrapping;
        public bool DisableAutosize;
        public int FontSize = 60;
        public SortingData SortingData = new(SortingLayerManager.TopLayer, 1);
        public bool IsDynamicSizeDelta;

        /// <summary>Stays where it is and goes soon, so as not to cover what it speaks of.</summary>
        public bool IsBrief;

        public static Options DefaultValue => new();

        public static Options BigOption => new() { EnableWrapping = true, SizeDelta = new(600, 200) };
    }
}
