/*
 * Turns board events into effects by passing the configured view names to VisualEffects: most
 * methods attach an effect to a given node, while CreateParticle plays it at a world position
 * under the board.
 */
namespace RibbonRoom;

/// <summary>Creates the board's effects from <see cref="BoardParticleData"/>.</summary>
public sealed class BoardParticleFactory(BoardParticleData data, BoardControllerBase board)
{
    public BoardParticleData ParticleViewNames => data;

    public Node CreateSpawnerParticle(Node parent) => VisualEffects.PlayAttachedTo(data.SpawnerLoopAnimObjectParticle, parent);

    public Node CreatePlacementParticle(Node parent) => VisualEffects.PlayAttachedTo(data.SpawnPlacementParticle, parent);

    public Node CreateMaxLevelShine(Node parent) => VisualEffects.PlayAttachedTo(data.LastLevelShiningParticle, parent);

    public Node CreateRingForItemFromInventory(Node parent) => VisualEffects.PlayAttachedTo(data.RemoveFromInventoryParticle, parent);

    /// <summary>
    /// Level 1 reads entry 0, and with five entries level 9 is clamped to entry 4. The list needs
    /// at least one entry, because Math.Clamp throws when its upper bound is -1.
    /// </summary>
    public string GetMergeParticleViewName(int itemLevel) =>
        data.MergeParticlesByLevel[Math.Clamp(itemLevel - 1, 0, data.MergeParticlesByLevel.Count - 1)];

    public Node CreateParticle(string viewName, Vector2 worldPosition) =>
        VisualEffects.Play(viewName, worldPosition, board.Node).ShowAboveTutorial();
}
