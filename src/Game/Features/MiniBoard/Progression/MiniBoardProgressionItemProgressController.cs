namespace RibbonRoom;

/// <summary>
/// The shelf above the room: a place for every piece of furniture, up to the one that the room wants, over which its key hangs, and one beyond.
/// </summary>
public sealed class MiniBoardProgressionItemProgressController : BaseSubscriber
{
    public Node ItemsParent = null!;
    public Picture Fill = null!;
    public ScrollView ScrollRect = null!;

    /// <summary>Over the wanted piece, with the key that it brings.</summary>
    public Node Bubble = null!;
    public Picture KeyImage = null!;
    public float MinItemWidth = 100;
    public float MaxItemSize = 124;
    public float Width = 1005;
    public float FillSeconds = 0.5f;

    private readonly List<MiniBoardProgressionItemProgressBarItem> _items = [];
    private MiniBoardProgressionHandler _handler = null!;
    private int _shown;

    private int LevelsToShow =>
        _handler.IsLastBoard ? _handler.MainItems.Count : Math.Min(_handler.TargetItemLevel + 1, _handler.MainItems.Count);

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        foreach (var piece in handler.MainItems)
            _items.Add(Views.Create<MiniBoardProgressionItemProgressBarItem>(nameof(MiniBoardProgressionItemProgressBarItem), ItemsParent));
        ShowRoom();
    }

    /// <summary>Shows the goal of the room that the record is in.</summary>
    public void ShowRoom()
    {
        _shown = _handler.MiniBoardProgressionExtraEntity.MaxLevelItemSeen;
        var itemWidth = Math.Max(MinItemWidth, Width / LevelsToShow);
        foreach (var (i, piece) in _handler.MainItems.Index())
        {
            _items[i].Node.SetActive(i < LevelsToShow);
            _items[i].Node.SizeDelta = _items[i].Node.SizeDelta with { X = itemWidth };
            _items[i].ItemImage.Node.SizeDelta = new(Math.Min(itemWidth - 6, MaxItemSize));
            _items[i].Show(piece.Image, i + 1 <= _shown, isLocked: !_handler.IsLastBoard && i + 1 > _handler.TargetItemLevel);
        }
        ItemsParent.SizeDelta = ItemsParent.SizeDelta with { X = LevelsToShow * itemWidth };
        Fill.Node.AnchorMax = Fill.Node.AnchorMax with { X = ShareOf(_shown) };
        Bubble.SetActive(!_handler.MiniBoardProgressionExtraEntity.IsLastBoardCompleted);
        Bubble.SetParent(GetCurrentProgressBarItem(_handler.TargetItemLevel).Node, keepWorld: false);
        Bubble.SetScale(1);
        KeyImage.Sprite = _handler.Content.RoomOf(_handler.BoardIndex).Key;
        BringIntoView(_handler.TargetItemLevel);
    }

    public MiniBoardProgressionItemProgressBarItem GetCurrentProgressBarItem(int level) => _items[Math.Clamp(level, 1, _items.Count) - 1];

    /// <summary>The fill runs to the piece while that is still on its way.</summary>
    public void RunTo(int level) =>
        Tween.Value(
            Fill.Node.AnchorMax.X,
            ShareOf(level),
            FillSeconds,
            x => Fill.Node.AnchorMax = Fill.Node.AnchorMax with { X = x },
            Fill.Node
        );

    /// <summary>The piece has flown into its place. Those before it that were never made stand there now, too.</summary>
    public async Task Open(int level)
    {
        for (var i = Math.Min(_shown, level - 1); i < level; i++)
            _items[Math.Min(i, _items.Count - 1)].Open(_handler.MainItems[Math.Min(i, _items.Count - 1)].Image);
        _shown = Math.Max(_shown, level);
        BringIntoView(level);
        Effects.Play("HitBurst", GetCurrentProgressBarItem(level).Node.WorldPosition, Node);
        await Async.Delay(MiniBoardProgressionItemProgressBarItem.FoundSeconds, Life);
    }

    /// <summary>A long chain does not fit on the shelf.</summary>
    private void BringIntoView(int level)
    {
        if (ScrollRect.Range.X > 0)
            ScrollRect.HorizontalPosition = Math.Clamp(
                (ItemsParent.Size.X * ShareOf(level) - ScrollRect.Node.Size.X / 2) / ScrollRect.Range.X,
                0,
                1
            );
    }

    private float ShareOf(int level) => level < 1 ? 0 : Math.Clamp((level - 0.3f) / LevelsToShow, 0, 1);
}

/// <summary>One place on the shelf.</summary>
public sealed class MiniBoardProgressionItemProgressBarItem : Component
{
    public const float FoundSeconds = 0.55f;

    public Picture ItemImage = null!;

    /// <summary>Fills the outline of a piece that is still to be made.</summary>
    public Color OutlineColor = Color.Parse("#B0758A66");
    public Sprite LockSprite = null!;

    public void Show(Sprite piece, bool isOpen, bool isLocked)
    {
        ItemImage.Node.KillTweens();
        ItemImage.Node.SetScale(1);
        ItemImage.Sprite = isLocked && !isOpen ? LockSprite : piece;
        ItemImage.Solid = !isOpen && !isLocked;
        ItemImage.Color = ItemImage.Solid ? OutlineColor : Color.White;
    }

    public void Open(Sprite piece) =>
        Tween
            .Sequence(Node)
            .Append(ItemImage.Node.ScaleTo(0.2f, 0.12f).With(Ease.InQuad))
            .AppendCallback(() => Show(piece, isOpen: true, isLocked: false))
            .Append(ItemImage.Node.ScaleTo(1.3f, 0.2f).With(Ease.OutBack))
            .Append(ItemImage.Node.ScaleTo(1, 0.16f));
}
