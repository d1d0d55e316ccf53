using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

public partial class FeatureEntity
{
    public List<RecurringEventEntity> RecurringEventEntities = null!;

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
        recurringEventEntity = RecurringEventEntities?.Find(entity => entity?.ID == eventId);
        return recurringEventEntity != null;
    }

    public HotSalesEntity CreateHotSalesEntity()
    {
        HotSalesEntity = new HotSalesEntity();
        EventRaiser.RequestPlayerDataSave();
        return HotSalesEntity;
    }
}

/// <summary>The items on sale in the shop until its next refresh.</summary>
public partial class HotSalesEntity
{
    public int RewardedRefreshCount;
    public int GemRefreshCount;

    [SavedTime(SavedTimeKind.Date)]
    public long RefreshFinishTimeMs;

    /// <summary>The time at which the current items were put on sale; 0 in saves of older versions.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long RefreshStartTimeMs;
    public List<HotSaleItemEntity>? Slots;
    public int Version;

    public class HotSaleItemEntity
    {
        public int ID;
        public ItemInfo ItemInfo;
        public int InitialStock;
        public int RemainingCount;
        public int GemPrice;

        /// <summary>How the player pays for the item: 0 for watching an ad, 1 for gems.</summary>
        public int Type;
    }
}
