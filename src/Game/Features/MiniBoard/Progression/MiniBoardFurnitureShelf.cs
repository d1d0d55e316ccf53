namespace RibbonRoom;

/// <summary>
/// The shelf above the room. It shows the furniture up to the goal of the room, where the key hangs, and one further piece.
/// </summary>
public sealed class MiniBoardFurnitureShelf : GameComponent
{
    private const float GapBetweenItems = 6;

    public Node ItemsParent = null!;
    public Picture ProgressFillPicture = null!;
    public ScrollView ShelfScrollView = null!;

    /// <summary>Shows the room's key above the piece that is the goal.</summary>
    public Node KeyBubble = null!;
    public Picture KeyPicture = null!;
    public float MinItemWidth = 100;
    public float MaxItemSize = 124;
    public float ShelfWidth = 1005;
    public float ProgressFillSeconds = 0.5f;

    private readonly List<MiniBoardFurnitureShelfPlace> _shelfPlaces = [];
    private MiniBoardProgressionHandler _handler = null!;
    private int _shownLevel;

    private int VisibleLevelCount =>
        _handler.IsLastBoard ? _handler.FurnitureItems.Count : Math.Min(_handler.TargetItemLevel + 1, _handler.FurnitureItems.Count);

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        foreach (var piece in handler.FurnitureItems)
            _shelfPlaces.Add(ViewFactory.Create<MiniBoardFurnitureShelfPlace>(nameof(MiniBoardFurnitureShelfPlace), ItemsParent));
        ShowRoomGoal();
    }

    public void ShowRoomGoal()
    {
        _shownLevel = _handler.MiniBoardProgressionExtraEntity.MaxLevelItemSeen;
        var itemWidth = Math.Max(MinItemWidth, ShelfWidth / VisibleLevelCount);
        foreach (var (i, piece) in _handler.FurnitureItems.Index())
        {
            var level = i + 1;
            var place = _shelfPlaces[i];
            place.Node.SetActive(level <= VisibleLevelCount);
            place.Node.SizeDelta = place.Node.SizeDelta with { X = itemWidth };
            place.ItemImage.Node.SizeDelta = new(Math.Min(itemWidth - GapBetweenItems, MaxItemSize));
            var isBeyondGoal = !_handler.IsLastBoard && level > _handler.TargetItemLevel;
            place.ShowFurniturePiece(piece.Image, isOpen: level <= _shownLevel, isLocked: isBeyondGoal);
        }
        ItemsParent.SizeDelta = ItemsParent.SizeDelta with { X = VisibleLevelCount * itemWidth };
        ProgressFillPicture.Node.AnchorMax = ProgressFillPicture.Node.AnchorMax with { X = GetProgressFraction(_shownLevel) };
        KeyBubble.SetActive(!_handler.MiniBoardProgressionExtraEntity.IsLastBoardCompleted);
        KeyBubble.SetParent(GetShelfPlace(_handler.TargetItemLevel).Node, keepWorldTransform: false);
        KeyBubble.SetScale(1);
        KeyPicture.Sprite = _handler.Content.GetRoomTheme(_handler.BoardIndex).Key;
        ScrollToLevel(_handler.TargetItemLevel);
    }

    public MiniBoardFurnitureShelfPlace GetShelfPlace(int level) => _shelfPlaces[Math.Clamp(level, 1, _shelfPlaces.Count) - 1];

    /// <summary>Extends the fill to the place of a piece while that piece is still flying to the shelf.</summary>
    public void AnimateProgressToLevel(int level) =>
        Tween.AnimateValue(
            ProgressFillPicture.Node.AnchorMax.X,
            GetProgressFraction(level),
            ProgressFillSeconds,
            x => ProgressFillPicture.Node.AnchorMax = ProgressFillPicture.Node.AnchorMax with { X = x },
            ProgressFillPicture.Node
        );

    /// <summary>Shows a piece that has reached the shelf, and all lower levels that the player has skipped.</summary>
    public async Task RevealFurniturePiece(int level)
    {
        var firstLevelToReveal = Math.Min(_shownLevel + 1, level);
        for (var revealedLevel = firstLevelToReveal; revealedLevel <= level; revealedLevel++)
        {
            var placeIndex = Math.Min(revealedLevel, _shelfPlaces.Count) - 1;
            _shelfPlaces[placeIndex].RevealFurniturePiece(_handler.FurnitureItems[placeIndex].Image);
        }
        _shownLevel = Math.Max(_shownLevel, level);
        ScrollToLevel(level);
        VisualEffects.Play("HitBurst", GetShelfPlace(level).Node.WorldPosition, Node);
        await Async.Delay(MiniBoardFurnitureShelfPlace.RevealSeconds, DestroyToken);
    }

    /// <summary>Scrolls to a piece, if the shelf is longer than the screen.</summary>
    private void ScrollToLevel(int level)
    {
        if (ShelfScrollView.MaxOffset.X <= 0)
            return;
        var centeredOffset = ItemsParent.Size.X * GetProgressFraction(level) - ShelfScrollView.Node.Size.X / 2;
        ShelfScrollView.HorizontalPosition = Math.Clamp(centeredOffset / ShelfScrollView.MaxOffset.X, 0, 1);
    }

    private float GetProgressFraction(int level) => level < 1 ? 0 : Math.Clamp((level - 0.3f) / VisibleLevelCount, 0, 1);
}

public sealed class MiniBoardFurnitureShelfPlace : Component
{
    public const float RevealSeconds = 0.55f;

    public Picture ItemImage = null!;

    /// <summary>The color of pieces that the player has not made yet.</summary>
    public Color OutlineColor = Color.Parse("#B0758A66");
    public Sprite LockSprite = null!;

    public void ShowFurniturePiece(Sprite piece, bool isOpen, bool isLocked)
    {
        ItemImage.Node.KillTweens();
        ItemImage.Node.SetScale(1);
        ItemImage.Sprite = isLocked && !isOpen ? LockSprite : piece;
        ItemImage.Solid = !isOpen && !isLocked;
        ItemImage.Color = ItemImage.Solid ? OutlineColor : Color.White;
    }

    public void RevealFurniturePiece(Sprite piece) =>
        Tween
            .CreateSequence(Node)
            .Append(ItemImage.Node.ScaleTo(0.2f, 0.12f).SetEase(Ease.InQuad))
            .AppendCallback(() => ShowFurniturePiece(piece, isOpen: true, isLocked: false))
            .Append(ItemImage.Node.ScaleTo(1.3f, 0.2f).SetEase(Ease.OutBack))
            .Append(ItemImage.Node.ScaleTo(1, 0.16f));
}
