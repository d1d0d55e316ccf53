/*
 * Shows an opened chest, either as a still picture or with light rays that turn behind the same
 * sprite logic. The rays view reuses the base Initialize to choose the sprite, then adds a scale
 * punch and a rotation in each frame.
 */
namespace RibbonRoom;

/// <summary>The picture of an open chest without animation.</summary>
public class ItemOpenedChestImageView : ItemViewPart
{
    public Picture Picture = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        // Data that is not a chest, or a chest without an open sprite, falls back to the item's
        // normal image.
        Picture.Sprite = (itemController.Data as ChestBoardItem)?.OpenSprite ?? itemController.Data.Image;
    }
}

/// <summary>The picture of an open chest with rotating light rays.</summary>
public class ItemOpenedChestRaysView : ItemOpenedChestImageView
{
    public Node LightRays = null!;
    public float RayDegreesPerSecond = 24;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        if (!itemController.Locks.IsAwayFromCell)
            Node.PunchScale(new Vector2(0.25f), 0.45f, swingsPerSecond: 5);
    }

    /// <summary>
    /// Only switches the node on or off; the part stays attached to the item.
    /// </summary>
    public void SetShown(bool isShown) => Node.Active = isShown;

    /// <summary>
    /// At 24 degrees per second a full turn takes 15 seconds. The remainder keeps the angle from
    /// growing without limit.
    /// </summary>
    protected override void UpdateEveryFrame() => LightRays.Rotation = (LightRays.Rotation - RayDegreesPerSecond * Time.DeltaSeconds) % 360;
}
