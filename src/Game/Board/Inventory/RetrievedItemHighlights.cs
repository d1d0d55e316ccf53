namespace RibbonRoom;

/// <summary>Rings around the items that were taken out of the inventory, shown when the inventory popup closes.</summary>
public sealed class RetrievedItemHighlights(BoardController board, BoardParticleData data)
{
    private readonly List<(ItemController Item, Node Particle)> _hiddenHighlights = [];

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void CreateHiddenHighlight(ItemController item)
    {
        var ring = BoardParticleFactory.CreateInventoryRemovalRing(item.Node);
        ring.SetActive(false);
        item.ItemRuntimeData.RetrievedItemHighlight = ring;
        _hiddenHighlights.Add((item, ring));
    }

    public void ShowHighlights()
    {
        // If an item has left the board in the meantime, its ring was destroyed with it.
        foreach (var (item, ring) in _hiddenHighlights.Where(entry => entry.Particle.IsAlive()))
        {
            ring.ShowAboveTutorial().SetActive(true);
        }

        _hiddenHighlights.Clear();
    }
}
