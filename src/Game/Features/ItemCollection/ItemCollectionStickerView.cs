/*
 * Draws a collection item according to its discovery state and animates the sticker that covers a
 * claimable gem. ShowItem stores the item and the callback and sets every visible part, so that
 * the same view can be used for one item after another. OnClaimClicked passes the view to that
 * callback, and PlayStickerPeelAnimation then removes the sticker. Update sways the sticker while
 * the claim button is active.
 */
using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

/// <summary>
/// An item in the collection. Shows a question mark, a pale picture, a sticker that the player removes for a gem, or the item itself.
/// </summary>
public sealed class ItemCollectionStickerView : Component
{
    private const float SeenElsewhereItemAlpha = 0.4f,
        StickerPeelSeconds = 0.45f,
        StickerSwayDegrees = 4,
        StickerSwaySpeed = 4;

    public Node DiscoveredItemParent = null!;
    public Node UnknownItemParent = null!;
    public Node QuestionMark = null!;
    public Picture ItemImage = null!;
    public Node ArrowToNextItem = null!;
    public Button CollectRewardButton = null!;
    public Picture Sticker = null!;
    public Node GemImage = null!;
    public DebugOnlyText DebugLayer = null!;

    private Action<ItemCollectionStickerView>? _onClaimClicked;
    private Tween? _stickerPeelTween;

    public DiscoverableItem ShownItem { get; private set; } = null!;

    public void ShowItem(DiscoverableItem element, bool isLastLevel, Action<ItemCollectionStickerView> onClaimClicked)
    {
        ShownItem = element;
        _onClaimClicked = onClaimClicked;
        DebugLayer.Text.Text = $"{element.ItemInfo}";
        var state = element.DiscoveryState;
        // A claimable item is already found, so it gets the opaque picture and the discovered
        // background before the gem is taken.
        bool isFound = state is State.Discovered or State.RewardCollectable;
        DiscoveredItemParent.SetActive(isFound);
        UnknownItemParent.SetActive(!isFound);
        QuestionMark.SetActive(state == State.Unknown);
        ItemImage.Node.SetActive(state != State.Unknown);
        ItemImage.Sprite = element.BoardItemData.Image;
        ItemImage.Alpha = isFound ? 1 : SeenElsewhereItemAlpha;
        // With four columns, level 4 gives 4 % 4 = 0 and ends its row, while level 5 gives 1 and
        // starts the next. The last item of a row has no neighbour to point to.
        bool isLastInRow = element.ItemInfo.Level % ItemCollectionRowModel.ColumnCount == 0;
        ArrowToNextItem.SetActive(!isLastLevel && !isLastInRow);

        // Runs before the sticker is shown again, since an earlier peel leaves it transparent,
        // shrunken and away from its place.
        ResetStickerAnimation();
        Sticker.Node.SetActive(state == State.RewardCollectable);
        CollectRewardButton.Node.SetActive(state == State.RewardCollectable);
        GemImage.SetActive(true);
    }

    private void ResetStickerAnimation()
    {
        // The tween jumps to its end so that the item image's punch finishes too; the lines below
        // restore the sticker alone. Its rotation is left to Update, which sets it while a gem is
        // claimable.
        _stickerPeelTween?.Kill(complete: true);
        Sticker.Alpha = 1;
        Sticker.Node.AnchoredPosition = Vector2.Zero;
        Sticker.Node.Scale = Vector2.One;
    }

    public void OnClaimClicked() => _onClaimClicked?.Invoke(this);

    public void PlayStickerPeelAnimation()
    {
        // With the button inactive, the gem cannot be clicked again and Update leaves the rotation
        // to the tween.
        CollectRewardButton.Node.SetActive(false);
        GemImage.SetActive(false);
        VisualEffects.Play("CollectSparks", Node.WorldPosition);
        _stickerPeelTween = Tween
            .CreateSequence(Node)
            .Join(Sticker.Node.MoveAnchored(new(-70, 110), StickerPeelSeconds).SetEase(Ease.OutCubic))
            .Join(Sticker.Node.Rotate(50, StickerPeelSeconds))
            .Join(Sticker.Node.ScaleTo(new Vector2(0.5f, 0.9f), StickerPeelSeconds))
            .Join(Sticker.Fade(0, StickerPeelSeconds).SetEase(Ease.InQuad))
            .Join(ItemImage.Node.PunchScale(new(0.3f), StickerPeelSeconds, vibrato: 4));
    }

    /// <summary>All stickers sway in sync, even if they became visible at different times.</summary>
    protected override void Update()
    {
        // The angle is 4 degrees times a sine of the game time. It is 0 at second 0 and reaches 4
        // degrees after about 0.4 seconds, when the phase is a quarter turn.
        if (CollectRewardButton.Node.Active)
            Sticker.Node.Rotation = StickerSwayDegrees * (float)Math.Sin(Time.GameSeconds * StickerSwaySpeed);
    }
}
