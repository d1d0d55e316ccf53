namespace RibbonRoom;

/// <summary>Rings around the items that were taken out of the inventory, shown when the inventory popup closes.</summary>
public sealed class InventoryRetrievalHighlights(BoardController board, BoardParticleData data)
{
    private readonly List<(ItemController Item, Node Particle)> _pendingHighlights = [];

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void PrepareHighlight(ItemController item)
    {
        var ring = BoardParticleFactory.CreateRingForItemFromInventory(item.Node);
        ring.SetActive(false);
        item.ItemRuntimeData.InventoryRetrievalHighlight = ring;
        _pendingHighlights.Add((item, ring));
    }

    public void ShowHighlights()
    {
        // If an item has left the board in the meantime, its ring was destroyed with it.
        foreach (var (item, ring) in _pendingHighlights.Where(entry => entry.Particle.IsAlive()))
        {
            ring.ShowAboveTutorial().SetActive(true);
        }

        _pendingHighlights.Clear();
    }
}
