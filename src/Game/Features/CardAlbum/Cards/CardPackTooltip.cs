namespace RibbonRoom;

/// <summary>The contents of a card pack, as its tooltip shows them.</summary>
/// <param name="HighestGuaranteedStarCount">At least one card of the pack has this number of stars.</param>
public record struct CardPackTooltipContent(
    ItemInfo PackItem,
    string PackName,
    string PackDescription,
    int CardCount,
    int HighestGuaranteedStarCount
) : IRewardTooltipContent
{
    public readonly string ViewName => "CardPackBubble";
}

/// <summary>The tooltip of a card pack. Its button opens the popup with the chances.</summary>
public sealed class CardPackTooltip : RewardContentsTooltip
{
    public Label PackNameText = null!,
        CardCountText = null!,
        InfoText = null!;
    public List<Node> Stars = [];
    public Button InfoButton = null!;

    private ItemInfo _packItem;

    /// <summary>The tooltip opens below the pack, because the player may compare the pack with something above it.</summary>
    protected override bool PrefersSpaceBelow => true;

    public override void Initialize(RewardTooltipOpener opener, IRewardTooltipContent bubble)
    {
        base.Initialize(opener, bubble);
        var info = (CardPackTooltipContent)bubble;
        _packItem = info.PackItem;
        PackNameText.Text = info.PackName;
        InfoText.Text = info.PackDescription;
        CardCountText.Text = $"x{info.CardCount}";
        foreach (var (i, star) in Stars.Index())
            star.SetActive(i < info.HighestGuaranteedStarCount);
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
