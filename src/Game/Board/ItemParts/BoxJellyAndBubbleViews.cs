namespace RibbonRoom;

/// <summary>The box that hides an item. It shows the level at which it opens, if any.</summary>
public class ItemBoxView : ItemViewPart
{
    public Picture Picture = null!;
    public Label RequiredEventLevelText = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        var level = itemController.Board.GetEventLevelThatOpensBox(itemController.Entity);
        Picture.Sprite = itemController.Board.GetBoxSprite(itemController.Entity);
        RequiredEventLevelText.Node.Active = level > 0;
        RequiredEventLevelText.Text = level.ToString();
        Node.Rotation = 0;
    }

    public void Shake()
    {
        Node.KillTweens(complete: true);
        Node.PunchRotation(9, 0.4f, 9);
    }
}

/// <summary>The jelly that keeps an item on its cell.</summary>
public class ItemJellyView : ItemViewPart
{
    private const float FrontPictureOffsetYForDoubleLock = -0.276f;

    public Picture Picture = null!;
    public Picture FrontPicture = null!;

    private Sprite? _defaultSprite;
    private Vector2? _defaultFrontPicturePosition;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        // The pooled view may still show the jelly of another board, so the sprite is set again.
        _defaultSprite ??= Picture.Sprite;
        Picture.Sprite = itemController.Board.JellySprite ?? _defaultSprite;
        FrontPicture.Sprite = itemController.Data.LockItem;
        _defaultFrontPicturePosition ??= FrontPicture.Node.Position;
        FrontPicture.Node.Position = itemController.Data.IsLockDouble
            ? new(0, FrontPictureOffsetYForDoubleLock * Screen.ScreenUnitsPerWorldUnit)
            : _defaultFrontPicturePosition.Value;
        Picture.Node.Position = new(0, itemController.Board.JellyOffsetY * Screen.ScreenUnitsPerWorldUnit);
    }

    public void Wobble()
    {
        Node.KillTweens(complete: true);
        Node.PunchScale(new Vector2(0.1f, -0.1f), 0.5f, 6);
    }
}

/// <summary>The bubble around an item. It lasts until the player buys the item or the time is up.</summary>
public class ItemBubbleView : ItemViewPart
{
    public const float ItemScaleInBubble = 0.8f;

    public Node BubbleNode = null!;
    public AnimationPreset BubbleWobbleAnimation = null!;
    public AnimationPreset FloatingItemAnimation = null!;

    private Tween? _wobbleTween,
        _floatingItemTween;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        BubbleNode.SetScale(1);
        _wobbleTween = BubbleWobbleAnimation.StartAnimation(BubbleNode);
        _floatingItemTween = FloatingItemAnimation.StartAnimation(itemController.ItemIcon.Picture.Node);
    }

    protected override void OnRemovedFromItem()
    {
        _wobbleTween?.Kill();
        _floatingItemTween?.Kill();
        Item.ItemIcon.Picture.Node.Position = Vector2.Zero;
    }
}
