namespace RibbonRoom;

/// <summary>Makes the board's effects from its <see cref="BoardParticleData"/>.</summary>
public sealed class BoardParticleFactory(BoardParticleData data, BoardControllerBase board)
{
    public BoardParticleData Data => data;

    public Node GetSpawnerParticle(Node trans) => Effects.Attach(data.SpawnerLoopAnimObjectParticle, trans);

    public Node CreateSpawnParticle(Node trans) => Effects.Attach(data.SpawnPlacementParticle, trans);

    public Node GetLastLevelShiningParticle(Node trans) => Effects.Attach(data.LastLevelShiningParticle, trans);

    public Node GetRemoveFromInventoryParticle(Node trans) => Effects.Attach(data.RemoveFromInventoryParticle, trans);

    public string GetAfterMergeParticleByLevel(int level) =>
        data.MergeParticlesByLevel[Math.Clamp(level - 1, 0, data.MergeParticlesByLevel.Count - 1)];

    public Node CreateParticle(string template, Vector2 worldPosition) => Effects.Play(template, worldPosition, board.Node).AboveTutorial();
}
