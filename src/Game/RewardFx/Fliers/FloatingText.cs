namespace RibbonRoom;

/// <summary>The amount that rises and fades over the pieces of a currency.</summary>
public sealed class FloatingText : Component
{
    public Label Text = null!;
    public AnimationLoop Rise = null!;

    public static void Spawn(Node area, int amount, Vector2 worldPosition, float delay)
    {
        var floating = Views.Create<FloatingText>(nameof(FloatingText), area);
        floating.Node.WorldPosition = worldPosition;
        floating.Text.Text = $"+{amount}";
        floating.Node.SetScale(0);
        floating.Rise.StartAnim(floating.Node, floating.Text).Delay(delay).OnComplete(floating.Node.Destroy);
    }
}
