namespace RibbonRoom;

/// <summary>Creates the board's effects from <see cref="BoardParticleData"/>.</summary>
public sealed class BoardParticleFactory(BoardParticleData data, BoardControllerBase board)
{
    public BoardParticleData Data => data;

    public Node CreateSpawnerParticle(Node parent) => Effects.Attach(data.SpawnerLoopAnimObjectParticle, parent);

    public Node CreatePlacementParticle(Node parent) => Effects.Attach(data.SpawnPlacementParticle, parent);

    public Node CreateMaxLevelShine(Node parent) => Effects.Attach(data.LastLevelShiningParticle, parent);

    public Node CreateRemoveFromInventoryRing(Node parent) => Effects.Attach(data.RemoveFromInventoryParticle, parent);

    public string GetMergeParticleName(int itemLevel) =>
        data.MergeParticlesByLevel[Math.Clamp(itemLevel - 1, 0, data.MergeParticlesByLevel.Count - 1)];

    public Node CreateParticle(string viewName, Vector2 worldPosition) =>
        Effects.Play(viewName, worldPosition, board.Node).ShowAboveTutorial();
}
