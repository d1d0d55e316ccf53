namespace RibbonRoom;

/// <summary>The rings that show where the items taken out of the bag have gone once it closes.</summary>
public sealed class BoardParticleController(BoardController board, BoardParticleData data)
{
    private readonly List<(ItemController Item, Node Particle)> _inventoryRemoveParticleList = [];

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void CreateRemoveFromInventoryLoop(ItemController item)
    {
        var ring = BoardParticleFactory.GetRemoveFromInventoryParticle(item.Node);
        ring.SetActive(false);
        item.ItemRuntimeData.RemoveParticle = ring;
        _inventoryRemoveParticleList.Add((item, ring));
    }

    public void StartRemoveFromInventoryLoop()
    {
        // The ring of an item that has left the board since went with it.
        foreach (var (item, ring) in _inventoryRemoveParticleList.Where(entry => entry.Particle.IsAlive()))
        {
            ring.AboveTutorial().SetActive(true);
        }

        _inventoryRemoveParticleList.Clear();
    }
}
