namespace RibbonRoom;

/// <summary>What is in a pack of cards.</summary>
/// <param name="GuaranteedStarCount">The stars that one of them is certain to have.</param>
public record struct CardPackTooltipContent(ItemInfo PackItem, string Name, string Text, int CardCount, int GuaranteedStarCount)
    : IRewardTooltipContent
{
    public readonly string ViewName => "CardPackBubble";
}

/// <summary>The bubble of a pack of cards. Its button leads to the chances.</summary>
public sealed class CardPackTooltip : RewardContentsTooltip
{
    public Label PackNameText = null!,
        CardCountText = null!,
        InfoText = null!;
    public List<Node> Stars = [];
    public Button InfoButton = null!;

    private ItemInfo _packItem;

    /// <summary>Above it may stand what she weighs it against, such as her stars in their shop.</summary>
    protected override bool PrefersSpaceBelow => true;

    public override void Initialize(RewardTooltipController tooltipController, IRewardTooltipContent bubble)
    {
        base.Initialize(tooltipController, bubble);
        var info = (CardPackTooltipContent)bubble;
        _packItem = info.PackItem;
        PackNameText.Text = info.Name;
        InfoText.Text = info.Text;
        CardCountText.Text = $"x{info.CardCount}";
        foreach (var (i, star) in Stars.Index())
            star.SetActive(i < info.GuaranteedStarCount);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        InfoButton.Clicked += () =>
        {
            Hide();
            if (CardAlbumManager.Current?.CurrentAlbum is { } album)
                CardPackChancesPopup.Open(album, _packItem);
        };
    }
}
