namespace RibbonRoom;

/// <summary>
/// The speech bubble with the item that a machine wants next. A click on it opens the information about this item. A click anywhere else
/// closes the bubble and still has its normal effect.
/// </summary>
public class ItemSpeechBubbleView : ItemViewPart
{
    public Picture WantedItemImage = null!;
    public Button WantedItemButton = null!;
    public Vector2 SpeechBubblePosition;

    private long _shownFrame;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Node.Position = SpeechBubblePosition;
        PlayAppearAnimation();
    }

    public void SetWantedItem(BoardItemData itemData)
    {
        WantedItemImage.Sprite = itemData.Image;
        _shownFrame = Time.FrameNumber;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        WantedItemButton.Clicked += OpenWantedItemInfo;
    }

    protected override void UpdateEveryFrame()
    {
        // A fast tap is pressed and released within one frame, so the press that has opened the bubble may be from this frame.
        var hasJustOpened = Time.FrameNumber == _shownFrame;
        if (!Pointer.WasPressedThisFrame || hasJustOpened || ItemController.Board.Tutorial.ActiveStep != null)
            return;
        var isPressed = Pointer.HitTest(Pointer.Position)?.IsSelfOrDescendantOf(Node) == true;
        if (!isPressed)
            ItemController.Parts.Hide<ItemSpeechBubbleView>();
    }

    private void OpenWantedItemInfo()
    {
        if (ItemController.Board.Tutorial.ActiveStep != null || ItemController.ItemRuntimeData.ItemWantedByThisMachine is not { } goal)
            return;
        ItemController.Parts.Hide<ItemSpeechBubbleView>();
        ItemTreePopup.Open(new ItemInfo(goal.SetID, goal.Level));
    }
}
