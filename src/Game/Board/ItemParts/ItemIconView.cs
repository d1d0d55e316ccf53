/*
 * Gives access to the item's picture: scaling, position and tweens act on the part's Node, while
 * SetShown only switches the Picture, so a hidden icon keeps its scale and place.
 */
namespace RibbonRoom;

/// <summary>The item's picture, which is the only part that every item has.</summary>
public class ItemIconView : ItemViewPart
{
    private static readonly Vector2 SquashedScale = new(1.08f, 0.92f);

    public Picture Picture = null!;

    public void SetSprite(Sprite? sprite) => Picture.Sprite = sprite;

    public void SetShown(bool isShown) => Picture.Enabled = isShown;

    public void SetScale(float scale) => Node.SetScale(scale);

    public void KillAnimations() => Node.KillTweens();

    public void ResetPositionAndScale(float scale)
    {
        SetScale(scale);
        Node.Position = Vector2.Zero;
        Node.Rotation = 0;
    }

    public void AnimateToScale(float scale) => Node.ScaleTo(scale, 0.1f);

    /// <summary>
    /// The squash is relative to the final scale: at 0.8 the icon goes to 0.864 by 0.736 and then
    /// springs back to 0.8.
    /// </summary>
    public void PlaySquashAnimation(float finalScale) =>
        Tween
            .CreateSequence(Node)
            .Append(Node.ScaleTo(SquashedScale * finalScale, 0.05f))
            .Append(Node.ScaleTo(finalScale, 0.14f).SetEase(Ease.OutBack));
}
