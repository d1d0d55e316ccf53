namespace VevazAzovaz.Board;

/// <summary>Explains the shelf for retired spawners, one picture after the other.</summary>
public sealed class InventoryInfoPopup : BasePopup
{
    private const float FirstDelay = 0.25f,
        Interval = 0.18f;

    public List<Node> AnimateObjects = [];

    public override string GetName() => "spawner_inventory_info";

    public override bool DisableDismissWithBackgroundClick() => false;

    public void Initialize()
    {
        foreach (var (index, step) in AnimateObjects.Index())
        {
            step.SetScale(0);
            step.ScaleTo(1, 0.3f).With(Ease.OutBack).Delay(FirstDelay + index * Interval);
        }
    }
}
