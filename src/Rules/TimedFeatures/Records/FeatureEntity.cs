/*
 * Holds the saved state of the features: a list with the runs of recurring events, and separate
 * fields for additional data. When an event changes its run, the other part of the class passes
 * the event's field by reference and swaps its content, so those members must stay fields. Null
 * there means that no data exists yet.
 */
using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

public partial class FeatureEntity
{
    public List<RecurringEventEntity> RecurringEventEntities = null!;

    /// <summary>
    /// The JSON key differs from the field name; with another key, data in existing saves would no
    /// longer be read.
    /// </summary>
    [JsonProperty("OrlansRushExtraEntity")]
    public RushExtraEntity? RushExtraEntity;

    [JsonProperty("OrlansArtStudioRenovationExtraEntity")]
    public ArtStudioShownProgressEntity? ArtStudioExtraEntity;
    public GalacticDreamExtraEntity? GalacticDreamExtraEntity;
    public RaceEventEntity? PoolRaceExtraEntity;
    public HatTrickExtraEntity? HatTrickExtraEntity;
    public GuessWhoExtraEntity? GuessWhoExtraEntity;
    public RaceEventEntity? AirRaceExtraEntity;
    public MiniBoardProgressionExtraEntity? MiniBoardProgressionExtraEntity;
    public DailyChallengeEntity? DailyChallengeEntity;
    public HotSalesEntity? HotSalesEntity;
    public CardCollectionEntity? CardCollectionEntity;
    public EnergyMultiplierEntity EnergyMultiplierEntity = new();

    public static FeatureEntity CreateFeatureEntity() =>
        new()
        {
            RecurringEventEntities = [],
            DailyChallengeEntity = new(),
            CardCollectionEntity = new(),
        };

    public bool TryFindRecurringEventEntity(int eventId, [NotNullWhen(true)] out RecurringEventEntity? recurringEventEntity)
    {
        // A missing list or a null entry counts as no match instead of throwing.
        recurringEventEntity = RecurringEventEntities?.Find(entity => entity?.ID == eventId);
        return recurringEventEntity != null;
    }

    public HotSalesEntity CreateHotSalesEntity()
    {
        // Replaces any existing data, and does so before the save is requested.
        HotSalesEntity = new HotSalesEntity();
        EventRaiser.RequestPlayerDataSave();
        return HotSalesEntity;
    }
}
