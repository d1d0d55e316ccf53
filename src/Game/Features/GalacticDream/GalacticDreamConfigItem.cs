namespace RibbonRoom;

public class GalacticDreamConfigItem : RecurringEventConfigWithExtraSettings
{
    public GalacticDreamExtraConfig ExtraConfig = new();
}

/// <summary>Which spawners give stars, the event's currency, and how often.</summary>
public class GalacticDreamExtraConfig
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public List<EventItemDropChance> GalacticDreamCurrencySpawnProbabilityConfigList = [];
}
