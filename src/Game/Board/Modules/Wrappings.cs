/*
 * Covers an item with a box, jelly or bubble. Each module takes its pictures from the board or
 * item in Initialize, and the box and jelly can shake in answer to a touch. The bubble also moves
 * the item's own picture, which it must put back when it goes.
 */
namespace RibbonRoom;

/// <summary>The box that hides an item; one that opens with a level shows it.</summary>
public class ItemControllerBox : ItemControllerModuleBase
{
    public Picture Picture = null!;
    public Label BoxItemText = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        var level = itemController.Board.ShownBoxLevel(itemController.Entity);
        Picture.Sprite = itemController.Board.BoxOf(itemController.Entity);
        // Level 0 means that the box shows no number.
        BoxItemText.Node.Active = level > 0;
        BoxItemText.Text = level.ToString();
        // A box returned to the pool in mid-shake may still be tilted.
        Node.Rotation = 0;
    }

    public void PlayNonMovableItemAnimation()
    {
        // Completing the old shake brings the node back to rest; otherwise quick repeats would
        // start from a tilt and keep it.
        Node.KillTweens(complete: true);
        Node.PunchRotation(9, 0.4f, 9);
    }
}

/// <summary>The jelly that holds an item in its place.</summary>
public class ItemControllerLock : ItemControllerModuleBase
{
    private const float LowFront = -0.276f;

    public Picture Picture = null!;
    public Picture Front = null!;

    private Vector2? _frontPlace;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        // A board without its own jelly leaves the present picture in place.
        Picture.Sprite = itemController.Board.Jelly ?? Picture.Sprite;
        Front.Sprite = itemController.Data.LockItem;
        // Stored once, on the first use, because the next line can move the front and a pooled
        // jelly would otherwise lose its normal place.
        _frontPlace ??= Front.Node.Position;
        Front.Node.Position = itemController.Data.IsLockDouble ? new(0, LowFront * Screen.UnitsPerWorldUnit) : _frontPlace.Value;
        Picture.Node.Position = new(0, itemController.Board.JellyOffset * Screen.UnitsPerWorldUnit);
    }

    public void Wobble()
    {
        Node.KillTweens(complete: true);
        Node.PunchScale(new Vector2(0.1f, -0.1f), 0.5f, 6);
    }
}

/// <summary>The bubble in which an item floats until it is bought or its time is up.</summary>
public class ItemControllerBubble : ItemControllerModuleBase
{
    public const float ItemBubbleFormScale = 0.8f;

    public Node Skin = null!;
    public AnimationLoop BubbleLoop = null!;
    public AnimationLoop FloatLoop = null!;

    private Tween? _wobble,
        _float;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        Skin.SetScale(1);
        _wobble = BubbleLoop.StartAnim(Skin);
        // This tween runs on the item's picture, outside this module's node, so the module has to
        // stop it itself.
        _float = FloatLoop.StartAnim(itemController.ItemIcon.Picture.Node);
    }

    /// <summary>
    /// Runs while Item is still set, as DestroyModule clears it only afterwards. Without the reset,
    /// the item would stay where the float left it.
    /// </summary>
    protected override void ResetModule()
    {
        _wobble?.Kill();
        _float?.Kill();
        Item.ItemIcon.Picture.Node.Position = Vector2.Zero;
    }
}
