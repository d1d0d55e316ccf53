namespace RibbonRoom;

/// <summary>The rings that show where the items taken out of the bag have gone once it closes.</summary>
public sealed class InventoryExitRings(BoardController board, BoardParticleData data)
{
    private readonly List<(ItemController Item, Node Particle)> _hiddenRings = [];

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void CreateHiddenRing(ItemController item)
    {
        var ring = BoardParticleFactory.CreateRemoveFromInventoryRing(item.Node);
        ring.SetActive(false);
        item.ItemRuntimeData.InventoryExitRing = ring;
        _hiddenRings.Add((item, ring));
    }

    public void ShowRings()
    {
        // The ring of an item that has left the board since went with it.
        foreach (var (item, ring) in _hiddenRings.Where(entry => entry.Particle.IsAlive()))
        {
            ring.ShowAboveTutorial().SetActive(true);
        }

        _hiddenRings.Clear();
    }
}
