namespace RibbonRoom;

/// <summary>The config of the endless treasure. The feature is off if one of the two lists of steps is missing.</summary>
public class EndlessTreasureConfig : RemoteConfig<EndlessTreasureConfig>
{
    protected override string ConfigName => "default_endless_config";

    public bool ResetStepAtInit;
    public int StartLevel;
    public long StartTimeMs;
    public long DurationMs;
    public List<RewardBundleData>? EndlessOfferDataList;

    [JsonProperty("DaduvOfferDataList")]
    public List<RewardBundleData>? FashionOfferDataList;
}
