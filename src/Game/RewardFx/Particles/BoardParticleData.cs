namespace RibbonRoom;

/// <summary>The names of the effect views for the events on the board.</summary>
public sealed class BoardParticleData
{
    public string SpawnerLoopAnimObjectParticle = "";
    public string PreMergeHareParticle = "";
    public string PreMergeGlowParticle = "";
    public string SpawnPlacementParticle = "";
    public string SubmitTaskParticle = "";
    public string AdditionToInventoryHaveParticle = "";
    public string AdditionToInventoryGlowParticle = "";
    public string LastLevelShiningParticle = "";
    public string RemoveFromInventoryParticle = "";

    /// <summary>The effect after a merge, by item level. Higher levels use the last entry.</summary>
    public List<string> MergeParticlesByLevel = [];

    // The effects for single item sets, played when a box, chest or spawner is used up.
    public string? CoffeeCupParticle;
    public string? GiftBoxParticle;
    public string? SurpriseBoxParticle;
    public string? Set98Particle;
    public string? Set100Particle;
    public string? Set101Particle;
    public string? Set102Particle;
    public string? Set70Particle;
    public string? Set1000Particle;
    public string? SetDiscoveryBoxParticle;
    public string? SetEnergyBoxParticle;
    public string? SetPinkChestParticle;
    public string? SetBlueChestParticle;
    public string? SetTreasureBoxParticle;
    public string? SetPickBoxParticle;
    public string? SetWonderChestParticle;
    public string? SetArtisansBoxParticle;
    public string? SetAchievementChestParticle;
    public string? SetTicketParticle;
    public string? EventPerishableParticle;

    public static BoardParticleData Load() => JsonUtils.DeserializeContentFile<BoardParticleData>("rewards/board-particles") ?? new();
}
