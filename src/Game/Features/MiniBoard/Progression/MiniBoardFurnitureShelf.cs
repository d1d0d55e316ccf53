/*
 * Draws the row of furniture pieces with its progress bar, and animates pieces as they arrive.
 * Initialize creates one slot per furniture item, so slot index i stands for level i + 1
 * throughout. ShowFurnitureAndProgress then redraws everything from the saved progress, while
 * AnimateProgressToFurnitureLevel and RevealFurniturePiece move the display forward step by step.
 * The field _shownFurnitureLevel remembers the highest level already revealed, so that a later
 * reveal knows which slots were skipped. Each slot draws its own state: open, outlined or locked.
 */
namespace RibbonRoom;

/// <summary>
/// The shelf above the room. It shows the pieces of furniture up to the one that completes the room, and one further piece. The room's key
/// hangs above the piece that completes the room.
/// </summary>
public sealed class MiniBoardFurnitureShelf : GameComponent
{
    private const float GapBetweenItems = 6;

    public Node ItemsParent = null!;
    public Picture ProgressFillPicture = null!;
    public ScrollView ShelfScrollView = null!;

    /// <summary>Shows the room's key above the piece of furniture that completes the room.</summary>
    public Node KeyBubble = null!;
    public Picture KeyPicture = null!;
    public float MinItemWidth = 100;
    public float MaxItemSize = 124;
    public float ShelfWidth = 1005;
    public float ProgressFillSeconds = 0.5f;

    private readonly List<MiniBoardFurnitureShelfSlot> _shelfSlots = [];
    private MiniBoardProgressionHandler _handler = null!;
    private int _shownFurnitureLevel;

    /// <summary>
    /// With a goal of 5 among 12 pieces this gives 6, the goal and one locked piece after it. The
    /// final room shows all 12, and the Min keeps the count within the list when the goal is the
    /// last piece.
    /// </summary>
    private int VisibleFurnitureLevelCount =>
        _handler.IsFinalRoom ? _handler.FurnitureItems.Count : Math.Min(_handler.RoomGoalItemLevel + 1, _handler.FurnitureItems.Count);

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        // The handler must be set before the first redraw, and this method should run once per
        // shelf, because each call adds another full set of slots.
        _handler = handler;
        foreach (var piece in handler.FurnitureItems)
            _shelfSlots.Add(ViewFactory.Create<MiniBoardFurnitureShelfSlot>(nameof(MiniBoardFurnitureShelfSlot), ItemsParent));
        ShowFurnitureAndProgress();
    }

    public void ShowFurnitureAndProgress()
    {
        _shownFurnitureLevel = _handler.SavedRoomProgress.MaxLevelItemSeen;
        // Slots share the shelf width but never get narrower than MinItemWidth. With the default
        // sizes, 6 visible pieces get 167.5 each; 12 would get 83.75, so they are widened to 100
        // and the row grows to 1200, longer than the shelf.
        var itemWidth = Math.Max(MinItemWidth, ShelfWidth / VisibleFurnitureLevelCount);
        foreach (var (i, piece) in _handler.FurnitureItems.Index())
        {
            var level = i + 1;
            var slot = _shelfSlots[i];
            slot.Node.SetActive(level <= VisibleFurnitureLevelCount);
            slot.Node.SizeDelta = slot.Node.SizeDelta with { X = itemWidth };
            slot.ItemImage.Node.SizeDelta = new(Math.Min(itemWidth - GapBetweenItems, MaxItemSize));
            var isBeyondGoal = !_handler.IsFinalRoom && level > _handler.RoomGoalItemLevel;
            slot.ShowFurniturePiece(piece.Image, isOpen: level <= _shownFurnitureLevel, isLocked: isBeyondGoal);
        }
        ItemsParent.SizeDelta = ItemsParent.SizeDelta with { X = VisibleFurnitureLevelCount * itemWidth };
        ProgressFillPicture.Node.AnchorMax = ProgressFillPicture.Node.AnchorMax with { X = GetProgressFraction(_shownFurnitureLevel) };
        ShowKeyAboveRoomGoal();
        ScrollToFurnitureLevel(_handler.RoomGoalItemLevel);
    }

    private void ShowKeyAboveRoomGoal()
    {
        KeyBubble.SetActive(!_handler.SavedRoomProgress.IsLastBoardCompleted);
        // The bubble becomes a child of the goal's slot, so it follows that slot when the row is
        // scrolled. Its local placement is kept, and the scale is reset afterwards.
        KeyBubble.SetParent(GetShelfSlot(_handler.RoomGoalItemLevel).Node, keepWorldTransform: false);
        KeyBubble.SetScale(1);
        KeyPicture.Sprite = _handler.Content.GetRoomTheme(_handler.RoomIndex).Key;
    }

    /// <summary>
    /// Levels outside the list are clamped to the first or last slot, so level 0 yields the slot of
    /// level 1.
    /// </summary>
    public MiniBoardFurnitureShelfSlot GetShelfSlot(int level) => _shelfSlots[Math.Clamp(level, 1, _shelfSlots.Count) - 1];

    /// <summary>Extends the progress bar to the place of a piece while that piece is still flying to the shelf.</summary>
    public void AnimateProgressToFurnitureLevel(int level) =>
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
        // With level 3 shown and level 5 arriving, slots 4 and 5 are revealed together. A level
        // that is already shown, such as 3 when 5 is shown, replays its own slot alone.
        var firstLevelToReveal = Math.Min(_shownFurnitureLevel + 1, level);
        for (var revealedLevel = firstLevelToReveal; revealedLevel <= level; revealedLevel++)
        {
            var slotIndex = Math.Min(revealedLevel, _shelfSlots.Count) - 1;
            _shelfSlots[slotIndex].RevealFurniturePiece(_handler.FurnitureItems[slotIndex].Image);
        }
        // Max keeps the shown level from falling when a lower piece is revealed again.
        _shownFurnitureLevel = Math.Max(_shownFurnitureLevel, level);
        ScrollToFurnitureLevel(level);
        VisualEffects.Play("HitBurst", GetShelfSlot(level).Node.WorldPosition, Node);
        await Async.Delay(MiniBoardFurnitureShelfSlot.RevealSeconds, DestroyToken);
    }

    /// <summary>Scrolls to a piece, if the shelf is longer than the screen.</summary>
    private void ScrollToFurnitureLevel(int level)
    {
        // Without any room to scroll there is nothing to move, and the division below would be by
        // zero.
        if (ShelfScrollView.MaxScrollOffset.X <= 0)
            return;
        // Puts the end of the piece's progress in the middle of the view. The clamp below stops at
        // either end of the row for pieces near the edges.
        var centeredOffset = ItemsParent.Size.X * GetProgressFraction(level) - ShelfScrollView.Node.Size.X / 2;
        ShelfScrollView.HorizontalPosition = Math.Clamp(centeredOffset / ShelfScrollView.MaxScrollOffset.X, 0, 1);
    }

    /// <summary>
    /// Ends the bar 70% of the way across the piece's slot: level 5 of 6 gives 4.7 / 6, about 0.78.
    /// Level 0 means that nothing has been made and gives an empty bar.
    /// </summary>
    private float GetProgressFraction(int level) => level < 1 ? 0 : Math.Clamp((level - 0.3f) / VisibleFurnitureLevelCount, 0, 1);
}

public sealed class MiniBoardFurnitureShelfSlot : Component
{
    public const float RevealSeconds = 0.55f;

    public Picture ItemImage = null!;

    /// <summary>The color of pieces that the player has not made yet.</summary>
    public Color OutlineColor = Color.Parse("#B0758A66");
    public Sprite LockSprite = null!;

    public void ShowFurniturePiece(Sprite piece, bool isOpen, bool isLocked)
    {
        // Running tweens are stopped and the scale reset first, so that a redraw does not inherit
        // a half-finished size.
        ItemImage.Node.KillTweens();
        ItemImage.Node.SetScale(1);
        // An open piece shows its picture even if it is locked. A closed one shows the lock beyond
        // the goal, and otherwise a solid silhouette in OutlineColor.
        ItemImage.Sprite = isLocked && !isOpen ? LockSprite : piece;
        ItemImage.Solid = !isOpen && !isLocked;
        ItemImage.Color = ItemImage.Solid ? OutlineColor : Color.White;
    }

    /// <summary>
    /// The picture is swapped while the image is at its smallest, which hides the change. The steps
    /// add up to 0.48 seconds, within the RevealSeconds that the shelf waits.
    /// </summary>
    public void RevealFurniturePiece(Sprite piece) =>
        Tween
            .CreateSequence(Node)
            .Append(ItemImage.Node.ScaleTo(0.2f, 0.12f).SetEase(Ease.InQuad))
            .AppendCallback(() => ShowFurniturePiece(piece, isOpen: true, isLocked: false))
            .Append(ItemImage.Node.ScaleTo(1.3f, 0.2f).SetEase(Ease.OutBack))
            .Append(ItemImage.Node.ScaleTo(1, 0.16f));
}
