namespace RibbonRoom;

public abstract partial class BasePopup
{
    private const float SecondsBetweenParts = 0.2f;

    /// <summary>An explanation comes in piece by piece, and nobody closes it before all has been seen.</summary>
    protected async Task ShowPartsOneByOne(List<Node> parts)
    {
        using var hold = ScreenInput.Block(this);
        parts.ForEach(part => part.SetScale(0));
        foreach (var part in parts)
        {
            await Async.Delay(SecondsBetweenParts, DestroyToken);
            _ = AnimationLoop.Named("PopIn").StartAnimation(part);
        }
        await Async.Delay(SecondsBetweenParts, DestroyToken);
    }
}
