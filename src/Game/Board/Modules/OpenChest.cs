/*
 * Draws an open chest, either as a still picture or with turning rays and a short punch when it
 * appears.
 */
namespace RibbonRoom;

/// <summary>The still picture of an open chest.</summary>
public class ItemControllerTreasureBoxOpenSprite : ItemControllerModuleBase
{
    public Picture Picture = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        // Data of another kind, or without an open sprite, falls back to the item's normal image.
        Picture.Sprite = (itemController.Data as BoardItemChestSpawner)?.OpenSprite ?? itemController.Data.Image;
    }
}

/// <summary>An open chest with the light that spills from it.</summary>
public class ItemControllerTreasureBoxOpened : ItemControllerTreasureBoxOpenSprite
{
    public Node Rays = null!;
    public float DegreesPerSecond = 24;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        if (!itemController.ItemRuntimeData.SpawnLock)
            Node.PunchScale(new Vector2(0.25f), 0.45f, vibrato: 5);
    }

    public void SetShown(bool isShown) => Node.Active = isShown;

    /// <summary>
    /// At 24 degrees per second a turn takes 15 seconds; the remainder keeps the angle from growing
    /// without end.
    /// </summary>
    protected override void UpdateTick() => Rays.Rotation = (Rays.Rotation - DegreesPerSecond * Time.Delta) % 360;
}
