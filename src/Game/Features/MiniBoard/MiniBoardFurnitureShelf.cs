/*
 * Draws the row of furniture slots, its progress bar and the room key from the progress saved in
 * the handler. Initialize creates the slots and must come first; ShowFurnitureAndProgress redraws
 * the whole shelf without animation. For a new piece, AnimateProgressToFurnitureLevel moves the
 * bar and RevealFurniturePiece then swaps the picture in its slot. Levels count from 1 and slots
 * from 0, and _highestShownFurnitureLevel separates made furniture from the rest.
 */
namespace RibbonRoom;

/// <summary>
/// The shelf above the room. It shows all furniture levels up to the one that completes the room, and the level after it.
/// </summary>
public sealed class MiniBoardFurnitureShelf : GameComponent
{
    private const float GapBetweenFurniture = 6;

    public Node SlotsParent = null!;
    public Picture ProgressFillPicture = null!;
    public ScrollView ShelfScrollView = null!;

    /// <summary>Shows the room's key above the piece of furniture that completes the room.</summary>
    public Node DoorKeyBubble = null!;
    public Picture DoorKeyPicture = null!;
    public float MinSlotWidth = 100;
    public float MaxFurnitureSize = 124;
    public float ShelfWidth = 1005;
    public float ProgressFillSeconds = 0.5f;

    private readonly List<MiniBoardFurnitureShelfSlot> _shelfSlots = [];
    private MiniBoardProgressionHandler _handler = null!;
    /// <summary>
    /// Read from the save on a full redraw, and raised by RevealFurniturePiece in between.
    /// </summary>
    private int _highestShownFurnitureLevel;

    /// <summary>
    /// Math.Min keeps the level after the goal within the list: with 12 pieces, goal 5 gives 6
    /// visible levels and goal 12 gives 12.
    /// </summary>
    private int VisibleFurnitureLevelCount =>
        _handler.IsFinalRoom ? _handler.FurnitureItems.Count : Math.Min(_handler.GoalFurnitureLevel + 1, _handler.FurnitureItems.Count);

    public void Initialize(MiniBoardProgressionHandler handler)
    {
        _handler = handler;
        // Hidden levels get a slot too, so that a slot and its entry in FurnitureItems share one
        // index.
        foreach (var piece in handler.FurnitureItems)
            _shelfSlots.Add(ViewFactory.Create<MiniBoardFurnitureShelfSlot>(nameof(MiniBoardFurnitureShelfSlot), SlotsParent));
        ShowFurnitureAndProgress();
    }

    public void ShowFurnitureAndProgress()
    {
        // ShowSlot and the progress bar read this field, so it has to be set before them.
        _highestShownFurnitureLevel = _handler.SavedProgress.MaxLevelItemSeen;
        // Slots share the shelf's width down to a minimum: 6 levels get 1005 / 6 = 167.5 each,
        // while 12 would get 83.75, are raised to 100 and make the strip 1200 wide.
        var itemWidth = Math.Max(MinSlotWidth, ShelfWidth / VisibleFurnitureLevelCount);
        foreach (var (i, piece) in _handler.FurnitureItems.Index())
            ShowSlot(_shelfSlots[i], level: i + 1, piece.Image, itemWidth);
        SlotsParent.SizeRelativeToAnchors = SlotsParent.SizeRelativeToAnchors with { X = VisibleFurnitureLevelCount * itemWidth };
        ProgressFillPicture.Node.AnchorMax = ProgressFillPicture.Node.AnchorMax with
        {
            X = GetProgressFractionAtFurnitureLevel(_highestShownFurnitureLevel),
        };
        ShowDoorKeyAboveGoalFurniture();
        ScrollToFurnitureLevel(_handler.GoalFurnitureLevel);
    }

    private void ShowSlot(MiniBoardFurnitureShelfSlot slot, int level, Sprite furniturePicture, float slotWidth)
    {
        slot.Node.SetActive(level <= VisibleFurnitureLevelCount);
        slot.Node.SizeRelativeToAnchors = slot.Node.SizeRelativeToAnchors with { X = slotWidth };
        slot.FurnitureImage.Node.SizeRelativeToAnchors = new(Math.Min(slotWidth - GapBetweenFurniture, MaxFurnitureSize));
        // The final room has no locked level, because all its furniture is visible.
        var isBeyondGoal = !_handler.IsFinalRoom && level > _handler.GoalFurnitureLevel;
        slot.ShowFurniturePiece(furniturePicture, isMade: level <= _highestShownFurnitureLevel, isBeyondGoal: isBeyondGoal);
    }

    private void ShowDoorKeyAboveGoalFurniture()
    {
        DoorKeyBubble.SetActive(!_handler.SavedProgress.IsLastBoardCompleted);
        // The bubble moves from slot to slot as the goal changes. Without keepWorldTransform:
        // false it would stay at its old place on the screen.
        DoorKeyBubble.SetParent(GetShelfSlot(_handler.GoalFurnitureLevel).Node, keepWorldTransform: false);
        DoorKeyBubble.SetScale(1);
        DoorKeyPicture.Sprite = _handler.Content.GetRoomTheme(_handler.RoomIndex).Key;
    }

    /// <summary>
    /// A level out of range gives the nearest slot: 0 gives the first one.
    /// </summary>
    public MiniBoardFurnitureShelfSlot GetShelfSlot(int furnitureLevel) =>
        _shelfSlots[Math.Clamp(furnitureLevel, 1, _shelfSlots.Count) - 1];

    /// <summary>Extends the progress bar to a piece of furniture that is still flying to the shelf.</summary>
    public void AnimateProgressToFurnitureLevel(int furnitureLevel) =>
        Tween.AnimateValue(
            ProgressFillPicture.Node.AnchorMax.X,
            GetProgressFractionAtFurnitureLevel(furnitureLevel),
            ProgressFillSeconds,
            x => ProgressFillPicture.Node.AnchorMax = ProgressFillPicture.Node.AnchorMax with { X = x },
            ProgressFillPicture.Node
        );

    /// <summary>Shows a piece of furniture that has reached the shelf, and all lower levels that the player has skipped.</summary>
    public async Task RevealFurniturePiece(int furnitureLevel)
    {
        // If level 2 was the highest and 5 arrives, levels 3, 4 and 5 are revealed. If 5 was the
        // highest and 3 arrives, Math.Min starts at 3 and just that slot plays again.
        var firstLevelToReveal = Math.Min(furnitureLevel, _highestShownFurnitureLevel + 1);
        for (var revealedLevel = firstLevelToReveal; revealedLevel <= furnitureLevel; revealedLevel++)
        {
            var slotIndex = Math.Min(revealedLevel, _shelfSlots.Count) - 1;
            _shelfSlots[slotIndex].RevealFurniturePiece(_handler.FurnitureItems[slotIndex].Image);
        }
        // Revealing a lower level again must not reduce the mark.
        _highestShownFurnitureLevel = Math.Max(_highestShownFurnitureLevel, furnitureLevel);
        ScrollToFurnitureLevel(furnitureLevel);
        VisualEffects.Play("HitBurst", GetShelfSlot(furnitureLevel).Node.WorldPosition, Node);
        await Async.Delay(MiniBoardFurnitureShelfSlot.FurnitureRevealSeconds, DestroyToken);
    }

    /// <summary>Scrolls to a piece of furniture, if the shelf is longer than the screen.</summary>
    private void ScrollToFurnitureLevel(int furnitureLevel)
    {
        // This also keeps the division below from having a divisor of zero.
        if (ShelfScrollView.MaxScrollOffset.X <= 0)
            return;
        // Puts the end of that level's progress in the middle of the view. With a strip of 1200, a
        // view of 1005 and level 6 of 12, this is 1200 * 0.475 - 502.5 = 67.5. The clamp below
        // holds levels near either end at the edge.
        var centeredOffset = SlotsParent.Size.X * GetProgressFractionAtFurnitureLevel(furnitureLevel) - ShelfScrollView.Node.Size.X / 2;
        ShelfScrollView.NormalizedHorizontalPosition = Math.Clamp(centeredOffset / ShelfScrollView.MaxScrollOffset.X, 0, 1);
    }

    /// <summary>
    /// The bar ends 70% of the way across the level's slot: level 3 of 6 gives 2.7 / 6 = 0.45.
    /// Levels beyond the visible ones give 1.
    /// </summary>
    private float GetProgressFractionAtFurnitureLevel(int furnitureLevel) =>
        furnitureLevel < 1 ? 0 : Math.Clamp((furnitureLevel - 0.3f) / VisibleFurnitureLevelCount, 0, 1);
}

public sealed class MiniBoardFurnitureShelfSlot : Component
{
    /// <summary>
    /// Longer than the sequence in RevealFurniturePiece, which takes 0.12 + 0.2 + 0.16 = 0.48
    /// seconds, so that whoever waits for it continues after the animation.
    /// </summary>
    public const float FurnitureRevealSeconds = 0.55f;

    public Picture FurnitureImage = null!;

    public Color ColorOfUnmadeFurniture = Color.Parse("#B0758A66");
    public Sprite LockSprite = null!;

    /// <summary>
    /// A made piece shows its picture in full color, even beyond the goal. An unmade piece up to
    /// the goal is a solid shape in ColorOfUnmadeFurniture, and one beyond the goal is a lock.
    /// </summary>
    public void ShowFurniturePiece(Sprite furnitureSprite, bool isMade, bool isBeyondGoal)
    {
        FurnitureImage.Node.KillTweens();
        FurnitureImage.Node.SetScale(1);
        FurnitureImage.Sprite = isBeyondGoal && !isMade ? LockSprite : furnitureSprite;
        FurnitureImage.Solid = !isMade && !isBeyondGoal;
        FurnitureImage.Color = FurnitureImage.Solid ? ColorOfUnmadeFurniture : Color.White;
    }

    /// <summary>
    /// The picture changes while it is shrunk to 0.2, which hides the switch from shape or lock to
    /// furniture.
    /// </summary>
    public void RevealFurniturePiece(Sprite furnitureSprite) =>
        Tween
            .CreateSequence(Node)
            .Append(FurnitureImage.Node.ScaleTo(0.2f, 0.12f).SetEase(Ease.InQuad))
            .AppendCallback(() => ShowFurniturePiece(furnitureSprite, isMade: true, isBeyondGoal: false))
            .Append(FurnitureImage.Node.ScaleTo(1.3f, 0.2f).SetEase(Ease.OutBack))
            .Append(FurnitureImage.Node.ScaleTo(1, 0.16f));
}
