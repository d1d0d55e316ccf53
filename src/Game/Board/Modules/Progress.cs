/*
 * Shows a machine's progress as a bar and as a text such as 3/5. The bar turns amounts into a
 * share of _max, which InitProgressBar sets at once and SetFillAmount then animates against.
 */
namespace RibbonRoom;

/// <summary>The bar under a machine: how full it is, or how far it has come.</summary>
public class ItemControllerProgressBar : ItemControllerModuleBase
{
    public Node Fill = null!;

    private int _max = 1;

    /// <summary>
    /// Call this before SetFillAmount: a pooled bar still holds the maximum of its last item.
    /// </summary>
    public void InitProgressBar(int max, int current)
    {
        // At least 1, so that Share never divides by zero.
        _max = Math.Max(1, max);
        Node.KillTweens();
        Show(Share(current));
    }

    public void SetFillAmount(int amount)
    {
        // Stops a running fill, so the new one starts from the width now drawn.
        Node.KillTweens();
        Tween.Value(Fill.AnchorMax.X, Share(amount), 0.25f, Show, Node);
    }

    /// <summary>
    /// With a maximum of 4, an amount of 3 gives 0.75 and 5 gives 1.
    /// </summary>
    private float Share(int amount) => Math.Clamp((float)amount / _max, 0, 1);

    private void Show(float share)
    {
        Fill.Active = share > 0;
        Fill.AnchorMax = Fill.AnchorMax with { X = share };
    }
}

/// <summary>The count of charges that a machine has and needs.</summary>
public class ItemControllerProgressText : ItemControllerModuleBase
{
    public Label Text = null!;

    public override void Initialize(ItemControllerBase itemController)
    {
        base.Initialize(itemController);
        var place = itemController.Data switch
        {
            BoardItemChargeable machine => machine.ProgressTextDataValue,
            BoardItemPerishableSpawner machine => machine.ProgressTextDataValue,
            _ => default,
        };
        // Position and size are given in world units and need converting; rotation and scale do
        // not.
        var line = Text.Node;
        (line.Position, line.Rotation) = (place.position * Screen.UnitsPerWorldUnit, place.rotation);
        (line.SizeDelta, line.Scale) = (place.rectSize * Screen.UnitsPerWorldUnit, place.scale);
    }

    public void SetRatioText(int current, int max) => Text.Text = $"{current}/{max}";
}
