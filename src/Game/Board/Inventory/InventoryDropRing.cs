namespace RibbonRoom;

/// <summary>The ring around the inventory button while an item is dragged over it.</summary>
public sealed class InventoryDropRing(BoardParticleFactory factory, Node inventoryButton)
{
    private TargetRing? _ring;

    public void ShowRing()
    {
        _ring ??= new(
            inventoryButton,
            factory.ParticleData.AdditionToInventoryHaveParticle,
            factory.ParticleData.AdditionToInventoryGlowParticle,
            SharedAnimationLoopName.AdditionToInventoryParticleScaleUp
        );
        _ring.ShowAt(inventoryButton.WorldRect.Center, new(nameof(SortingLayer.BoardItem), 0));
    }

    public void HideRing() => _ring?.ScaleDownAndHide(isAnimated: true);
}
