/*
 * Shows the item's sprite and gives other code simple control over its scale, visibility and
 * tweens.
 */
namespace RibbonRoom;

/// <summary>The item's picture: the one module that every item has.</summary>
public class ItemControllerItemIcon : ItemControllerModuleBase
{
    private static readonly Vector2 LandingSquash = new(1.08f, 0.92f);

    public Picture Picture = null!;

    public void SetSprite(Sprite? sprite) => Picture.Sprite = sprite;

    public void SetShown(bool isShown) => Picture.Enabled = isShown;

    public void SetScale(float scale) => Node.SetScale(scale);

    public void DoKillTransform() => Node.KillTweens();

    public void ResetPositionAndScale(float scale)
    {
        // Undoes what tweens may have left behind, but does not stop them; DoKillTransform does
        // that.
        SetScale(scale);
        Node.Position = Vector2.Zero;
        Node.Rotation = 0;
    }

    public void EaseToScale(float scale) => Node.ScaleTo(scale, 0.1f);

    /// <summary>
    /// Both steps are relative to the resting scale: at 0.8 the picture goes to 0.864 by 0.736,
    /// then springs back to 0.8.
    /// </summary>
    public void Squash(float restScale) =>
        Tween
            .Sequence(Node)
            .Append(Node.ScaleTo(LandingSquash * restScale, 0.05f))
            .Append(Node.ScaleTo(restScale, 0.14f).With(Ease.OutBack));
}
