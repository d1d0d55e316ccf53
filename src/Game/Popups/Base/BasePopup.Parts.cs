namespace RibbonRoom;

public abstract partial class BasePopup
{
    private const float PartSeconds = 0.2f;

    /// <summary>An explanation comes in piece by piece, and nobody closes it before all has been seen.</summary>
    protected async Task BringIn(List<Node> parts)
    {
        using var hold = ScreenInput.Hold(this);
        parts.ForEach(part => part.SetScale(0));
        foreach (var part in parts)
        {
            await Async.Delay(PartSeconds, Life);
            _ = AnimationLoop.Named("PopIn").StartAnim(part);
        }
        await Async.Delay(PartSeconds, Life);
    }
}
