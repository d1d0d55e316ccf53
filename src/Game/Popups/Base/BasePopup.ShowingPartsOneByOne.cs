namespace RibbonRoom;

public abstract partial class BasePopup
{
    private const float SecondsBetweenPartsShownOneByOne = 0.2f;

    /// <summary>Shows the parts of an explanation one after the other. The popup cannot be closed until all of them are visible.</summary>
    protected async Task ShowPartsOneByOne(List<Node> parts)
    {
        using var hold = InputBlocker.Block(this);
        parts.ForEach(part => part.SetScale(0));
        foreach (var part in parts)
        {
            await Async.Delay(SecondsBetweenPartsShownOneByOne, DestroyToken);
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(part);
        }
        await Async.Delay(SecondsBetweenPartsShownOneByOne, DestroyToken);
    }
}
