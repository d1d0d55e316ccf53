/*
 * Creates effects under the item's node when they are first needed, then switches the spawner loop
 * and the shine on and off. Both are kept a fixed number of orders above the item, through
 * OnItemSortingUpdated and again whenever they are shown. Initialize must run before anything is
 * created, since the factory is null until then.
 */
namespace RibbonRoom;

/// <summary>The effects of one item. They are destroyed with it.</summary>
public sealed class ItemEffectsController(ItemControllerBase item)
{
    private const int SortingOrderAboveItem = 3;
    private static readonly Vector2 SpawnerParticlePosition = new(0.09f, -0.26f);

    private BoardParticleFactory _factory = null!;
    private Node? _spawnerParticle,
        _maxLevelShine,
        _placementParticle;

    public bool IsSpawnerParticleActive { get; private set; }

    public void Initialize(BoardParticleFactory factory) => _factory = factory;

    public void SetSpawnerParticleActive(bool isActive)
    {
        // A missing or destroyed loop is created only when switching on, so hiding one that never
        // existed creates nothing.
        if (isActive && !_spawnerParticle.IsAlive())
        {
            _spawnerParticle = _factory.CreateSpawnerParticle(item.Node);
            _spawnerParticle.Position = SpawnerParticlePosition;
        }

        SetParticleActive(_spawnerParticle, isActive);
        item.Parts.Find<ItemSpawnerEnergyView>()?.SetEnergyParticleShown(isActive);
        IsSpawnerParticleActive = isActive;
    }

    public void HideSpawnerParticle() => SetSpawnerParticleActive(isActive: false);

    public void OnItemSortingUpdated(SortingLayerAndOrder sorting)
    {
        UpdateParticleSorting(_spawnerParticle, sorting);
        UpdateParticleSorting(_maxLevelShine, sorting);
    }

    /// <summary>Shows an effect on currency items of the highest level, which the player should collect now.</summary>
    public void CreateMaxLevelShineIfNeeded()
    {
        // A living shine is kept, so repeated calls do not stack a second one on the item.
        if (_maxLevelShine.IsAlive() || item.ItemRuntimeData.BoardItemData is not CollectableBoardItem)
            return;
        if (!item.Board.IsMaxLevel(item))
            return;
        _maxLevelShine = _factory.CreateMaxLevelShine(item.Node);
        SetMaxLevelShineActive(true);
    }

    /// <summary>
    /// Has no effect until CreateMaxLevelShineIfNeeded has created the shine.
    /// </summary>
    public void SetMaxLevelShineActive(bool isActive) => SetParticleActive(_maxLevelShine, isActive);

    public void CreatePlacementParticle() => _placementParticle = _factory.CreatePlacementParticle(item.Node);

    public void DestroyParticles()
    {
        _spawnerParticle?.Destroy();
        _maxLevelShine?.Destroy();
        _placementParticle?.Destroy();
        // With the fields empty, a later activation creates new effects instead of using destroyed
        // nodes.
        _spawnerParticle = _maxLevelShine = _placementParticle = null;
        IsSpawnerParticleActive = false;
    }

    private void SetParticleActive(Node? particle, bool isActive)
    {
        particle?.SetActive(isActive);
        // Takes the item's current sorting on showing, so the effect starts out in the right layer
        // and order.
        if (isActive)
            UpdateParticleSorting(particle, item.Sorting.Current);
    }

    private static void UpdateParticleSorting(Node? particle, SortingLayerAndOrder sorting)
    {
        // Skips effects that were not created or are already destroyed. An item at order 10 puts
        // its effect at order 13 in the same layer.
        if (particle.IsAlive())
            SortingLayerManager.SetLayerAndOrder(
                particle,
                new SortingLayerAndOrder(sorting.Layer, sorting.SortingOrder + SortingOrderAboveItem)
            );
    }
}
