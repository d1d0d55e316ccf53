namespace RibbonRoom;

/// <summary>What is in a pack of cards.</summary>
/// <param name="StarCount">The stars that one of them is certain to have.</param>
public record struct CardPackBubbleInfo(ItemInfo Pack, string Name, string Text, int CardCount, int StarCount) : IRewardBubbleInfo
{
    public readonly string View => "CardPackBubble";
}

/// <summary>The bubble of a pack of cards. Its button leads to the chances.</summary>
public sealed class CardPackBubbleInfoController : ItemBubbleInfoController
{
    public Label PackText = null!,
        CountText = null!,
        InfoText = null!;
    public List<Node> Stars = [];
    public Button InfoButton = null!;

    private ItemInfo _pack;

    /// <summary>Above it may stand what she weighs it against, such as her stars in their shop.</summary>
    protected override bool OpensBelow => true;

    public override void SetCustomInfo(BaseRewardImageInfo rewardImageInfo, IRewardBubbleInfo bubble)
    {
        base.SetCustomInfo(rewardImageInfo, bubble);
        var info = (CardPackBubbleInfo)bubble;
        (_pack, PackText.Text, InfoText.Text) = (info.Pack, info.Name, info.Text);
        CountText.Text = $"x{info.CardCount}";
        foreach (var (i, star) in Stars.Index())
            star.SetActive(i < info.StarCount);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        InfoButton.Clicked += () =>
        {
            DeactivateInfo();
            if (CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler is { } album)
                CardCollectionCardProbabilityPopup.Open(album, _pack);
        };
    }
}
