namespace RibbonRoom;

/// <summary>Rings around the items that were taken out of the inventory. They are shown when the inventory popup closes.</summary>
public sealed class RetrievedItemRings(BoardController board, BoardParticleData data)
{
    private readonly List<(ItemController Item, Node Particle)> _hiddenRings = [];

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void CreateHiddenRing(ItemController item)
    {
        var ring = BoardParticleFactory.CreateInventoryRemovalRing(item.Node);
        ring.SetActive(false);
        item.ItemRuntimeData.RetrievedItemRing = ring;
        _hiddenRings.Add((item, ring));
    }

    public void ShowRings()
    {
        // If an item has left the board in the meantime, its ring was destroyed with it.
        foreach (var (item, ring) in _hiddenRings.Where(entry => entry.Particle.IsAlive()))
        {
            ring.ShowAboveTutorial().SetActive(true);
        }

        _hiddenRings.Clear();
    }
}
