/*
 * Creates the ring on the first start and reuses it afterwards, centred on the bag button.
 */
namespace RibbonRoom;

/// <summary>The ring on the bag while an item is dragged over it.</summary>
public sealed class InventoryParticleController(BoardParticleFactory factory, Node inventoryButton)
{
    private TargetRing? _ring;

    public void StartAdditionToInventoryLoop()
    {
        _ring ??= new(
            inventoryButton,
            factory.Data.AdditionToInventoryHaveParticle,
            factory.Data.AdditionToInventoryGlowParticle,
            AnimationLoopLabel.AdditionToInventoryParticleScaleUp
        );
        _ring.Start(inventoryButton.WorldRect.Center, new(nameof(SortingLayer.BoardItem), 0));
    }

    /// <summary>
    /// Does nothing before the first start, because the ring does not exist until then.
    /// </summary>
    public void StopAdditionToInventoryLoop() => _ring?.Stop(useAnim: true);
}
