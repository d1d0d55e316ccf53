namespace RibbonRoom;

/// <summary>One prize as popups and lists show it: its picture, its amount and, when there is more to know, a bubble on tap.</summary>
public partial class BaseRewardImage : BaseSubscriber
{
    /// <summary>The width of a widget whose info icon has its authored size.</summary>
    private const float ScaleDivision = 150;

    public Button? ClickButton;
    public Node? InfoImageObject;
    public Picture RewardImage = null!;
    public Label AmountText = null!;
    public BaseRewardImageInfo InfoController = null!;

    private bool _tellsMore;
    private float _width,
        _fontSize;

    public RewardEntry? Prize { get; private set; }

    /// <summary>Whether there is more to know than picture and amount.</summary>
    public bool HasMore => InfoController.Bubble != null;

    /// <param name="tellsMore">Whether a tap opens the bubble of what has one; otherwise it is there to look at.</param>
    public void Show(RewardEntry? prize, bool tellsMore = false)
    {
        (Prize, _tellsMore) = (prize, tellsMore);
        RewardImage.Sprite = prize?.Picture;
        AmountText.Text = prize?.Caption ?? "";
        InfoController.Initialize(this, prize == null ? null : BubbleOf(prize));
        ClickButton?.Enabled = tellsMore && HasMore;
        InfoImageObject?.SetActive(false);
        if (tellsMore && HasMore)
            PlaceInfoIcon().Forget();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        ClickButton?.Clicked += ClickButtonAction;
        (_width, _fontSize) = (Node.Size.X, AmountText.FontSize);
    }

    /// <summary>Below two thirds of the authored size the amount shrinks with the picture, or it would hide it.</summary>
    protected override void LateUpdate()
    {
        AmountText.FontSize = _fontSize * MathF.Min(1, 1.5f * Node.Size.X / _width);
        InfoImageObject?.SetScale(Node.Size.X / ScaleDivision);
    }

    /// <summary>A chest tells what it holds, and a pack of cards what may be in it, while they are collected.</summary>
    private static IRewardBubbleInfo? BubbleOf(RewardEntry prize) =>
        prize.Contents is { Count: > 0 } contents ? new ItemBubbleInfo(contents)
        : prize.Kind == GameRewardType.Item
        && CurrentGame.Features?.GetHandler<ICardCollectionHandler>() is { } cards
        && CurrentGame.MainBoard.GetBoardItemData(prize.Id, prize.Level, skipWarning: true)?.IsCardCollectionItem() == true
            ? cards.GetCardPackBubbleInfo(new(prize.Id, prize.Level))
        : null;

    private async Task PlaceInfoIcon()
    {
        // A layout gives the widget its width only at the end of the frame.
        await Async.NextFrame(Life);
        if (InfoImageObject is not { } icon || !_tellsMore || !HasMore)
            return;
        icon.SetActive(true);
        icon.AnchoredPosition = new Vector2(-0.15f, -0.01f) * Node.Size.X;
    }

    private void ClickButtonAction()
    {
        if (!IsTutorialActive())
            InfoController.OnClicked();
    }
}

public static class RewardImages
{
    /// <summary>One widget for each.</summary>
    /// <param name="size">Where the parent lays nothing out.</param>
    /// <param name="tellsMore">Whether a tap opens the bubble of what has one.</param>
    public static List<BaseRewardImage> ShowIn(this IEnumerable<RewardEntry> prizes, Node parent, float size = 150, bool tellsMore = false) =>
        [
            .. prizes.Select(prize =>
            {
                var image = Views.Create<BaseRewardImage>(nameof(BaseRewardImage), parent);
                image.Node.SizeDelta = new(size);
                image.Show(prize, tellsMore);
                return image;
            }),
        ];
}
