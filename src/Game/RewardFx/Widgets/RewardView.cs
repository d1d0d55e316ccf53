namespace RibbonRoom;

/// <summary>Shows one reward in popups and lists, with its sprite, its amount and, if there are details, a tooltip.</summary>
public partial class RewardView : GameComponent
{
    /// <summary>The width at which the info icon has its configured size.</summary>
    private const float WidthAtDefaultIconScale = 150;

    public Button? ClickButton;
    public Node? InfoIcon;
    public Picture RewardImage = null!;
    public Label AmountText = null!;
    public RewardTooltipOpener TooltipOpener = null!;

    private bool _opensTooltipOnClick;
    private float _defaultWidth,
        _defaultFontSize;

    public RewardEntry? Reward { get; private set; }

    /// <summary>True if the reward has details to show in a tooltip.</summary>
    public bool HasTooltip => TooltipOpener.TooltipContent != null;

    /// <param name="opensTooltip">True if a click on the view opens the tooltip, provided that the reward has one.</param>
    public void ShowReward(RewardEntry? reward, bool opensTooltip = false)
    {
        (Reward, _opensTooltipOnClick) = (reward, opensTooltip);
        RewardImage.Sprite = reward?.Sprite;
        AmountText.Text = reward?.AmountText ?? "";
        TooltipOpener.Initialize(this, reward == null ? null : FindTooltipContent(reward));
        ClickButton?.Enabled = opensTooltip && HasTooltip;
        InfoIcon?.SetActive(false);
        if (opensTooltip && HasTooltip)
            ShowInfoIconAfterLayout().FireAndForget();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ClickButton?.Clicked += OnClicked;
        (_defaultWidth, _defaultFontSize) = (Node.Size.X, AmountText.FontSize);
    }

    /// <summary>
    /// Below two thirds of the configured size, the amount shrinks with the sprite, so that the text does not cover the sprite.
    /// </summary>
    protected override void LateUpdate()
    {
        AmountText.FontSize = _defaultFontSize * MathF.Min(1, 1.5f * Node.Size.X / _defaultWidth);
        InfoIcon?.SetScale(Node.Size.X / WidthAtDefaultIconScale);
    }

    /// <summary>Returns the contents of a chest, or the possible cards of a card pack while the album is active.</summary>
    private static IRewardTooltipContent? FindTooltipContent(RewardEntry reward)
    {
        if (reward.ChestContents is { Count: > 0 })
            return new RewardListTooltipContent(reward.ChestContents);
        if (reward.Kind != RewardKind.Item)
            return null;
        var album = CurrentGame.Features?.GetHandler<ICardAlbumManager>();
        if (album is null)
            return null;
        var item = CurrentGame.MainBoardData.GetItemInCurrentChainVersion(reward.Id, reward.ItemLevel, skipWarning: true);
        return item?.IsCardAlbumItem() == true ? album.GetCardPackTooltipContent(new(reward.Id, reward.ItemLevel)) : null;
    }

    private async Task ShowInfoIconAfterLayout()
    {
        // Waits for the next frame, because the layout sets the width of this view only at the end of the frame.
        await Async.WaitForNextFrame(DestroyToken);
        if (InfoIcon is not { } icon || !_opensTooltipOnClick || !HasTooltip)
            return;
        icon.SetActive(true);
        icon.AnchoredPosition = new Vector2(-0.15f, -0.01f) * Node.Size.X;
    }

    private void OnClicked()
    {
        if (!Tutorials.IsTutorialActive)
            TooltipOpener.OnClicked();
    }
}

public static class RewardViewFactory
{
    /// <summary>Creates one view for each reward.</summary>
    /// <param name="size">The size of each view, if the parent has no layout.</param>
    /// <param name="opensTooltip">True if a click opens the tooltip of a reward that has one.</param>
    public static List<RewardView> CreateRewardViews(
        this IEnumerable<RewardEntry> rewards,
        Node parent,
        float size = 150,
        bool opensTooltip = false
    ) =>
        [
            .. rewards.Select(reward =>
            {
                var view = ViewFactory.Create<RewardView>(nameof(RewardView), parent);
                view.Node.SizeRelativeToAnchors = new(size);
                view.ShowReward(reward, opensTooltip);
                return view;
            }),
        ];
}
