/*
 * Creates the ring on the first show and reuses it afterwards, placing it at the button's current
 * centre each time, so the button may move between drags; hiding before any show does nothing.
 */
namespace RibbonRoom;

/// <summary>The ring around the inventory button while an item is dragged over it.</summary>
public sealed class InventoryDropHighlight(BoardParticleFactory factory, Node inventoryButton)
{
    private DropTargetRing? _ring;

    public void ShowHighlight()
    {
        _ring ??= new(
            inventoryButton,
            factory.ParticleViewNames.AdditionToInventoryHaveParticle,
            factory.ParticleViewNames.AdditionToInventoryGlowParticle,
            SharedAnimationPresetName.AdditionToInventoryParticleScaleUp
        );
        _ring.ShowAt(inventoryButton.WorldRect.Center, new(SortingLayer.BoardItem, 0));
    }

    public void HideHighlight() => _ring?.ScaleDownAndHide(isAnimated: true);
}
