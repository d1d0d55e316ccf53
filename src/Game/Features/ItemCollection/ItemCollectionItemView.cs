/*
 * Draws a collection item in the look that its discovery state calls for, and peels off its
 * sticker when the gem is claimed. ShowItem sets the whole look anew, because views come from the
 * popup's pool and may still carry the previous item's state. OnClaimGemClicked hands this view to
 * the callback from ShowItem; in the popup that is ClaimGem, which grants the gem and then calls
 * PlayStickerPeelAnimation. Update sways the sticker while the claim button is active.
 */
using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

/// <summary>
/// An item in the collection: a question mark, a pale picture, a sticker that the player removes for a gem, or the item itself.
/// </summary>
public sealed class ItemCollectionItemView : Component
{
    private const float UndiscoveredItemAlpha = 0.4f,
        StickerPeelSeconds = 0.45f,
        StickerSwayDegrees = 4,
        StickerSwayPhaseRadiansPerSecond = 4;

    public Node DiscoveredItemBackground = null!;
    public Node UndiscoveredItemBackground = null!;
    public Node QuestionMark = null!;
    public Picture ItemImage = null!;
    public Node ArrowToNextItem = null!;
    public Button ClaimGemButton = null!;
    public Picture StickerPicture = null!;
    public Node GemImage = null!;
    public DebugOnlyText DebugText = null!;

    private Action<ItemCollectionItemView>? _onClaimGemClicked;
    private Tween? _stickerPeelTween;

    public DiscoverableItem ShownItem { get; private set; } = null!;

    public void ShowItem(DiscoverableItem item, bool isHighestLevel, Action<ItemCollectionItemView> onClaimClicked)
    {
        ShownItem = item;
        _onClaimGemClicked = onClaimClicked;
        DebugText.Text.Text = $"{item.ItemInfo}";
        var state = item.DiscoveryState;
        // An item whose gem is still unclaimed counts as found too, so it has the full picture and
        // background while its sticker waits.
        bool isFound = state is State.Discovered or State.RewardCollectable;
        DiscoveredItemBackground.SetActive(isFound);
        UndiscoveredItemBackground.SetActive(!isFound);
        QuestionMark.SetActive(state == State.Unknown);
        ItemImage.Node.SetActive(state != State.Unknown);
        ItemImage.Sprite = item.BoardItemData.Image;
        ItemImage.Alpha = isFound ? 1 : UndiscoveredItemAlpha;
        // Levels 4, 8 and 12 end a row of four (8 % 4 is 0, 9 % 4 is 1). An arrow there would
        // point out of the grid.
        bool isLastInRow = item.ItemInfo.Level % ItemCollectionRowModel.ColumnCount == 0;
        ArrowToNextItem.SetActive(!isHighestLevel && !isLastInRow);

        UpdateSticker(isGemClaimable: state == State.RewardCollectable);
    }

    private void UpdateSticker(bool isGemClaimable)
    {
        // Comes before the sticker is switched on, so that a reused view does not show it faded
        // and displaced by an earlier peel.
        ResetStickerAnimation();
        StickerPicture.Node.SetActive(isGemClaimable);
        ClaimGemButton.Node.SetActive(isGemClaimable);
        GemImage.SetActive(true);
    }

    private void ResetStickerAnimation()
    {
        // Completing the tween also brings the item image's punch to its end, which nothing below
        // resets. The sticker is then at its peeled end values, so they are set back afterwards.
        _stickerPeelTween?.Kill(complete: true);
        StickerPicture.Alpha = 1;
        StickerPicture.Node.AnchoredPosition = Vector2.Zero;
        StickerPicture.Node.Scale = Vector2.One;
    }

    public void OnClaimGemClicked() => _onClaimGemClicked?.Invoke(this);

    public void PlayStickerPeelAnimation()
    {
        // Hiding the button rules out a second click during the peel. It also stops Update from
        // writing the rotation that the tween now drives.
        ClaimGemButton.Node.SetActive(false);
        GemImage.SetActive(false);
        VisualEffects.Play("CollectSparks", Node.WorldPosition);
        _stickerPeelTween = Tween
            .CreateSequence(Node)
            .AppendInParallel(StickerPicture.Node.MoveToAnchoredPosition(new(-70, 110), StickerPeelSeconds).SetEase(Ease.OutCubic))
            .AppendInParallel(StickerPicture.Node.RotateTo(50, StickerPeelSeconds))
            .AppendInParallel(StickerPicture.Node.ScaleTo(new Vector2(0.5f, 0.9f), StickerPeelSeconds))
            .AppendInParallel(StickerPicture.Fade(0, StickerPeelSeconds).SetEase(Ease.InQuad))
            .AppendInParallel(ItemImage.Node.PunchScale(new(0.3f), StickerPeelSeconds, swingsPerSecond: 4));
    }

    /// <summary>The angle depends only on the game time, so all stickers sway in sync.</summary>
    protected override void Update()
    {
        // The sine runs through 4 radians per second, so the sticker swings between -4 and 4
        // degrees about once every 1.6 seconds.
        if (ClaimGemButton.Node.Active)
            StickerPicture.Node.Rotation = StickerSwayDegrees * (float)Math.Sin(Time.GameSeconds * StickerSwayPhaseRadiansPerSecond);
    }
}
