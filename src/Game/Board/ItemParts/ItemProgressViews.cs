/*
 * Shows a machine's progress as a bar or as text, both attached to items as pooled parts. The bar
 * remembers the maximum from SetMaxAndCurrentProgress and turns each progress value into the
 * horizontal anchor of its fill, at once or by a tween. The text stores no numbers and gets both
 * with each call.
 */
namespace RibbonRoom;

/// <summary>The progress bar below a machine, which shows its received charges or how close it is to its last level.</summary>
public class ItemProgressBarView : ItemViewPart
{
    public Node FillNode = null!;

    private int _maxProgress = 1;

    public void SetMaxAndCurrentProgress(int maxProgress, int currentProgress)
    {
        // A maximum of zero or less becomes 1, so GetFillFraction never divides by zero.
        _maxProgress = Math.Max(1, maxProgress);
        Node.KillTweens();
        SetFillFraction(GetFillFraction(currentProgress));
    }

    /// <summary>
    /// Measures against the maximum set earlier, so SetMaxAndCurrentProgress must come first for
    /// each item: a reused bar still holds its last maximum.
    /// </summary>
    public void AnimateToProgress(int progress)
    {
        Node.KillTweens();
        Tween.AnimateValue(FillNode.AnchorMax.X, GetFillFraction(progress), 0.25f, SetFillFraction, Node);
    }

    /// <summary>
    /// With a maximum of 4, progress 3 gives 0.75, and progress 5 is capped at 1.
    /// </summary>
    private float GetFillFraction(int progress) => Math.Clamp((float)progress / _maxProgress, 0, 1);

    private void SetFillFraction(float fraction)
    {
        FillNode.Active = fraction > 0;
        FillNode.AnchorMax = FillNode.AnchorMax with { X = fraction };
    }
}

/// <summary>The text with the current and the required number of charges.</summary>
public class ItemProgressTextView : ItemViewPart
{
    public Label Text = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        var place = itemController.Data switch
        {
            ChargeableBoardItem machine => machine.ProgressTextDataValue,
            PerishableSpawnerBoardItem machine => machine.ProgressTextDataValue,
            _ => default,
        };
        var textNode = Text.Node;
        // Position and size are converted from world units to screen units, while rotation and
        // scale apply unchanged.
        textNode.Position = place.position * Screen.ScreenUnitsPerWorldUnit;
        textNode.Rotation = place.rotation;
        textNode.SizeRelativeToAnchors = place.rectSize * Screen.ScreenUnitsPerWorldUnit;
        textNode.Scale = place.scale;
    }

    public void SetProgressText(int currentProgress, int maxProgress) => Text.Text = $"{currentProgress}/{maxProgress}";
}
