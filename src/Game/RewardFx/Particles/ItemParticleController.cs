/*
 * Handles an item's drag feedback and its attached effects. While the item is dragged, MarkPartner
 * reports the merge candidate to the board and ArrangeInventoryParticles raises an event about the
 * bag button. The spawner loop and the shine are created on demand, toggled through Show and kept
 * above the item by Sort. Initialize has to supply the factory before an effect is created.
 */
namespace RibbonRoom;

/// <summary>The effects that belong to one item and go with it.</summary>
public sealed class ItemParticleController(ItemControllerBase item)
{
    private const int OrderAboveItem = 3;
    private static readonly Vector2 SpawnerLoopPosition = new(0.09f, -0.26f);

    private BoardParticleFactory _factory = null!;
    private Node? _spawnerParticle,
        _lastLevelShiningParticle,
        _placementParticle;

    public bool IsSpawnerParticleActive { get; private set; }

    private bool IsDragged => item.Movable.MoveStatus == DraggableItem.Status.DRAGGING;

    public void Initialize(BoardParticleFactory factory) => _factory = factory;

    /// <summary>Marks the item this one would merge with if it were dropped now; false when there is none.</summary>
    public bool MarkPartner()
    {
        if (!IsDragged)
            return false;
        var partner = item.FindPartner();
        // The result is passed on even when it is null, so the board also learns that there is no
        // partner.
        item.Board.MarkPartner(partner);
        return partner is not null;
    }

    public void ArrangeInventoryParticles(Button? button)
    {
        // Outside a drag and during a tutorial no event is raised, not even one with false.
        if (!IsDragged || SceneController.Instance?.GameStatus == SceneController.State.TUTORIAL)
            return;
        // Over no button, or over one that is not the bag, the event carries false, which tells
        // listeners that the item is not over the bag.
        EventBus<BoardEvent.InventoryParticleActive>.Raise(new(button is not null && BoardTags.IsInventoryButton(button.Node)));
    }

    public void ArrangeSpawnerParticle(bool enable)
    {
        // Reuses a living loop and replaces a destroyed one; disabling never creates one.
        if (enable && !_spawnerParticle.IsAlive())
        {
            _spawnerParticle = _factory.GetSpawnerParticle(item.Node);
            _spawnerParticle.Position = SpawnerLoopPosition;
        }

        Show(_spawnerParticle, enable);
        item.SetSpawnerEnergyParticle(enable);
        IsSpawnerParticleActive = enable;
    }

    public void StopSpawnerParticles() => ArrangeSpawnerParticle(enable: false);

    public void OnItemSortingUpdated(SortingData sorting)
    {
        Sort(_spawnerParticle, sorting);
        Sort(_lastLevelShiningParticle, sorting);
    }

    /// <summary>Only currencies shine at the top of their chain: they are worth collecting now.</summary>
    public void TryCreateLastLevelShiningParticle()
    {
        // Leaves early if the shine is still alive, which makes repeated calls harmless, or if the
        // item's data is not collectable.
        if (_lastLevelShiningParticle.IsAlive() || item.ItemRuntimeData.BoardItemData is not BoardItemCollectable)
            return;
        if (!item.Board.IsLastLevel(item))
            return;
        _lastLevelShiningParticle = _factory.GetLastLevelShiningParticle(item.Node);
        SetTopLevelShine(true);
    }

    public void SetTopLevelShine(bool enable) => Show(_lastLevelShiningParticle, enable);

    public void SpawnPlacementParticle() => _placementParticle = _factory.CreateSpawnParticle(item.Node);

    public void Destroy()
    {
        _spawnerParticle?.Destroy();
        _lastLevelShiningParticle?.Destroy();
        _placementParticle?.Destroy();
        // Clearing the references lets the effects be created again later and makes a second call
        // do nothing.
        _spawnerParticle = _lastLevelShiningParticle = _placementParticle = null;
        IsSpawnerParticleActive = false;
    }

    private void Show(Node? particle, bool shown)
    {
        particle?.SetActive(shown);
        // Hidden effects are not sorted here, because showing them applies the item's current
        // sorting.
        if (shown)
            Sort(particle, item.SortingData);
    }

    private static void Sort(Node? particle, SortingData sorting)
    {
        // The offset is added to the item's own order, so an item at order 5 gets its effect at
        // order 8.
        if (particle.IsAlive())
            SortingLayerManager.SetObjectSortingData(particle, new SortingData(sorting.Layer, sorting.Order + OrderAboveItem));
    }
}
